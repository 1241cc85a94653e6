/** The scroll offset that brings the chosen day to the middle of the strip, as far as the strip goes. In points. */
export function dayStripOffset(
  pill: { x: number; w: number },
  viewportWidth: number,
  contentWidth: number,
): number {
  const furthest = Math.max(0, contentWidth - viewportWidth);
  return Math.min(furthest, Math.max(0, pill.x + pill.w / 2 - viewportWidth / 2));
}
