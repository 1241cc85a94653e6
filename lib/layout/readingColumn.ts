export const READING_MAX_WIDTH = 720;

export function readingWidth(columnWidth: number, widest = READING_MAX_WIDTH): number {
  return Math.min(columnWidth, widest);
}

/** The margin at each side of a centred reading column. */
export function readingGutter(columnWidth: number, widest = READING_MAX_WIDTH): number {
  return Math.max(0, (columnWidth - widest) / 2);
}
