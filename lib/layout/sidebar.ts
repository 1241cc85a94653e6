export const SIDEBAR_WIDTH = 250;

/** The sidebar's navigation, top to bottom. "notes" opens the quick notes, the others are screens. */
export const SIDEBAR_ROWS = ['library', 'schedule', 'recordings', 'timer', 'notes'] as const;
export type SidebarRow = (typeof SIDEBAR_ROWS)[number];
export type HubScreen = Exclude<SidebarRow, 'notes'>;

/** Where each screen beside the library lives when it opens as a page of its own, on phones. */
export const SIDEBAR_HREF = {
  schedule: '/schedule',
  recordings: '/recordings',
  timer: '/timer',
} as const satisfies Record<Exclude<HubScreen, 'library'>, string>;

export const SIDEBAR_ROW_HEIGHT = 44;
export const SIDEBAR_ROW_GAP = 2;
export const SIDEBAR_HIGHLIGHT_MS = 200;
/** Window height below which the rows and the subjects scroll as one. */
export const SIDEBAR_WHOLE_SCROLL_BELOW = 640;

export const SIDEBAR_TILE = { size: 28, radius: 8, icon: 16 } as const;
/** From corner to corner, in shares of the tile. */
export const SIDEBAR_TILE_GRADIENT = { start: { x: 0.15, y: 0 }, end: { x: 0.85, y: 1 } } as const;
export const SIDEBAR_SELECTED_INK = { light: '#4B45D6', dark: '#A29EFF' } as const;
export const SIDEBAR_SELECTED_TINT = 'rgba(90,82,255,0.10)';

export type SidebarMove = { kind: 'notes' } | { kind: 'stay' } | { kind: 'show'; screen: HubScreen };

export function sidebarMove(current: HubScreen, pressed: SidebarRow): SidebarMove {
  if (pressed === 'notes') return { kind: 'notes' };
  return pressed === current ? { kind: 'stay' } : { kind: 'show', screen: pressed };
}

export function sidebarHighlightY(row: SidebarRow): number {
  return SIDEBAR_ROWS.indexOf(row) * (SIDEBAR_ROW_HEIGHT + SIDEBAR_ROW_GAP);
}

export function sidebarScrollsWhole(windowHeight: number): boolean {
  return windowHeight < SIDEBAR_WHOLE_SCROLL_BELOW;
}

export type SidebarSelection = { row: SidebarRow | null; subjectId: string | null };

/** What the sidebar marks while a chat is open beside it. */
export function chatSidebarSelection(subjectId: string | null, quickNotesId: string): SidebarSelection {
  if (subjectId === quickNotesId) return { row: 'notes', subjectId: null };
  return { row: null, subjectId: subjectId || null };
}

/** The quick notes open at their first topic, which is made when there is none. */
export function quickNotesTarget<Topic>(
  topics: readonly Topic[],
): { kind: 'open'; topic: Topic } | { kind: 'create' } {
  const [topic] = topics;
  return topic === undefined ? { kind: 'create' } : { kind: 'open', topic };
}
