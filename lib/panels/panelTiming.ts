import { crumb } from '../start/crumbs';

const PANEL_CRUMB = 'panel';
/** What happens later than this has nothing to do with the press. */
const WINDOW_MS = 2000;

let pressedAt: number | null = null;

/** A column or sheet is asked to move. For whoever looks for the reason why one stutters. */
export function panelPress(label: string): void {
  pressedAt = Date.now();
  crumb(PANEL_CRUMB, 'press', label);
}

/** One of the steps that follow. */
export function panelMark(name: string): void {
  const passed = pressedAt === null ? Number.POSITIVE_INFINITY : Date.now() - pressedAt;
  if (passed <= WINDOW_MS) crumb(PANEL_CRUMB, name, `+${passed}ms`);
}
