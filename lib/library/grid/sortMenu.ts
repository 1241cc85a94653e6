import type { SortMode } from '../subjects/subjectSort';

// The menu that sorts the subjects, in points. A finger may slide over it: the hit tests run on the interface thread.

export const SORT_MENU_WIDTH = 230;
export const SORT_ROW_HEIGHT = 44;

/** From top to bottom. The last one can be chosen once the student has dragged a subject. */
export const SORT_ROWS = ['default', 'recent', 'alpha', 'custom'] as const satisfies readonly SortMode[];

export interface SortPanel {
  /** The panel's place in the window. */
  left: number;
  top: number;
  height: number;
  /** Where each row stands within the panel; null for one that can't be chosen, or isn't measured yet. */
  rows: readonly (SortRowSpan | null)[];
}

export interface SortRowSpan {
  y: number;
  h: number;
}

export const NO_SORT_PANEL: SortPanel = { left: 0, top: 0, height: 0, rows: [null, null, null, null] };

export function isInsidePanel(panel: SortPanel, x: number, y: number): boolean {
  'worklet';
  const inX = panel.left <= x && x <= panel.left + SORT_MENU_WIDTH;
  return inX && panel.top <= y && y <= panel.top + panel.height;
}

/** The row under the finger, or -1. */
export function hitTest(panel: SortPanel, x: number, y: number): number {
  'worklet';
  if (!isInsidePanel(panel, x, y)) return -1;
  const within = y - panel.top;
  for (let index = 0; index < panel.rows.length; index++) {
    const row = panel.rows[index];
    if (row && row.y <= within && within <= row.y + row.h) return index;
  }
  return -1;
}
