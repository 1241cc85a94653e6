/** Where a row stands in the list's content, in points. */
export interface RowFrame {
  y: number;
  height: number;
}

/** The place in the thread that is at the top edge of the visible text. */
export type ScrollAnchor =
  | { kind: 'top' }
  /** `fraction` is the part of the row that has scrolled past, from 0 to 1. */
  | { kind: 'row'; id: string; fraction: number };

type Frames = ReadonlyMap<string, RowFrame>;

/** How long the place is held after the last change of the column's width, while the text wraps anew. */
export const ANCHOR_HOLD_MS = 600;

/** `ids` are the drawn rows in their order; `topInset` is the room that the header takes from the list. */
export function captureAnchor(
  frames: Frames,
  ids: readonly string[],
  offset: number,
  topInset: number,
): ScrollAnchor | null {
  if (offset <= 0) return { kind: 'top' };
  const line = offset + topInset;
  let found: { id: string; frame: RowFrame } | null = null;
  for (const id of ids) {
    const frame = frames.get(id);
    if (!frame) continue;
    if (found && frame.y > line) break;
    found = { id, frame };
  }
  if (!found) return null;
  const { y, height } = found.frame;
  const fraction = height > 0 ? Math.min(1, Math.max(0, (line - y) / height)) : 0;
  return { kind: 'row', id: found.id, fraction };
}

/** The offset that brings the place back; null while its row has not been measured. */
export function anchorOffset(
  anchor: ScrollAnchor,
  frames: Frames,
  topInset: number,
  contentH: number,
  viewportH: number,
): number | null {
  if (anchor.kind === 'top') return 0;
  const frame = frames.get(anchor.id);
  if (!frame) return null;
  const target = Math.round(frame.y + anchor.fraction * frame.height - topInset);
  return Math.min(Math.max(0, contentH - viewportH), Math.max(0, target));
}

/** Less than a point is not worth a scroll. */
export const anchorMoves = (a: number, b: number): boolean => Math.abs(a - b) >= 1;

/** The platform jumped to the top by itself, as it does when a list is laid out anew. */
export const isScrollReset = (previous: number, next: number): boolean => next <= 1 && previous > 200;
