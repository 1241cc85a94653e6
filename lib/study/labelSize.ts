/** How wide a letter of a bold label is on average, as a share of the text's size. */
const LETTER = 0.58;

/**
 * The text size at which a label's longest word fits into its box, down to a share of the wanted size. Without it a long
 * word would be broken in its middle.
 */
export function labelSize(label: string, size: number, width: number, smallest: number): number {
  const longest = Math.max(...label.split(/[\s-]+/).map((word) => word.length));
  const fitting = width / (longest * LETTER);
  return Math.min(size, Math.max(size * smallest, fitting));
}
