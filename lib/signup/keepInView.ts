/** Points, in the coordinates of the scrolled content. */
export interface KeepInViewGeometry {
  /** Top edge of the field that is being typed in. */
  fieldTop: number;
  /** Bottom edge of the form's main button. */
  buttonBottom: number;
  /** Height of the part that shows. */
  viewport: number;
  offset: number;
  /** Space to keep around both. */
  margin: number;
}

/** Where to scroll, as little as possible, so that field and button both show; if they can't, the field does. */
export function keepInViewOffset(geometry: KeepInViewGeometry): number {
  const { fieldTop, buttonBottom, viewport, offset, margin } = geometry;
  const lowest = buttonBottom - viewport + margin;
  const highest = fieldTop - margin;
  return Math.max(0, Math.min(highest, Math.max(lowest, offset)));
}
