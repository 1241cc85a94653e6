/** The largest font size of a number that is fitted to its box, such as a running clock. */
export const STAT_NUMBER_SIZE = 30;
export const STAT_NUMBER_MIN = 14;

// Widths in shares of the font size.
const COLON_EMS = 0.34;
const DIGIT_EMS = 0.66;

export function statNumberSize(width: number, text: string): number {
  const ems = [...text].reduce((sum, character) => sum + (character === ':' ? COLON_EMS : DIGIT_EMS), 0);
  if (!(width > 0) || ems === 0) return STAT_NUMBER_SIZE;
  const toHalfPoint = Math.floor((width / ems) * 2) / 2;
  return Math.min(STAT_NUMBER_SIZE, Math.max(STAT_NUMBER_MIN, toHalfPoint));
}
