// How the library draws the eye to a subject that was just made.

/** How long the new tile keeps its ring. */
export const NEW_SUBJECT_HIGHLIGHT_MS = 1600;
/** From the making of the subject until the library scrolls to it. */
export const NEW_SUBJECT_REVEAL_DELAY_MS = 350;
/** Points that stay clear between the tile and the edges of what is visible. */
export const NEW_SUBJECT_REVEAL_MARGIN = 12;

/** From top to bottom, in points. */
export interface VerticalSpan {
  top: number;
  bottom: number;
}

/**
 * The scroll offset that brings the rect into view; null when it is in view already, or when something has not been
 * measured. Both spans are in window coordinates.
 */
export function revealOffset(
  rect: VerticalSpan,
  viewport: VerticalSpan,
  scrollY: number,
  margin = NEW_SUBJECT_REVEAL_MARGIN,
): number | null {
  const measures = [rect.top, rect.bottom, viewport.top, viewport.bottom, scrollY];
  if (!measures.every(Number.isFinite) || viewport.bottom <= viewport.top) return null;
  const above = viewport.top + margin - rect.top;
  const below = rect.bottom - (viewport.bottom - margin);
  if (above <= 0 && below <= 0) return null;
  const tooTall = rect.bottom - rect.top > viewport.bottom - viewport.top - 2 * margin;
  return Math.max(0, Math.round(above > 0 || tooTall ? scrollY - above : scrollY + below));
}
