/** Delay before each typed character, and before the next phrase begins. */
export const TYPE_STEP_MS = 55;
/** How long a whole phrase stays. */
export const HOLD_MS = 2500;
export const ERASE_STEP_MS = Math.ceil(TYPE_STEP_MS / 2);

/** Characters are counted as code points, so that an emoji is typed in one step. */
export interface RotationState {
  /** Which phrase. */
  index: number;
  /** How many of its characters show. */
  shown: number;
  erasing: boolean;
}

export const ROTATION_START: RotationState = { index: 0, shown: 0, erasing: false };

/** The next state of a line that types, holds and erases one phrase after the other, and the wait before it. */
export function nextRotation(
  { index, shown, erasing }: RotationState,
  lengths: readonly number[],
): { next: RotationState; afterMs: number } {
  if (!erasing) {
    return shown < (lengths[index] ?? 0)
      ? { next: { index, shown: shown + 1, erasing }, afterMs: TYPE_STEP_MS }
      : { next: { index, shown, erasing: true }, afterMs: HOLD_MS };
  }
  if (shown > 0) return { next: { index, shown: shown - 1, erasing }, afterMs: ERASE_STEP_MS };
  const following = lengths.length === 0 ? 0 : (index + 1) % lengths.length;
  return { next: { index: following, shown: 0, erasing: false }, afterMs: TYPE_STEP_MS };
}

const firstCharacters = (text: string, count: number): string =>
  Array.from(text).slice(0, Math.max(0, count)).join('');

export const typedPrefix = (phrase: string, shown: number, reducedMotion: boolean): string =>
  reducedMotion ? phrase : firstCharacters(phrase, shown);

export const showsCaret = (reducedMotion: boolean): boolean => !reducedMotion;

const isBlank = (text: string): boolean => text.trim() === '';

/**
 * Cuts a phrase where its finished layout breaks, so that a word never jumps to the next line while it is being typed.
 * Spaces at a break stay with the earlier line. Null when the laid-out texts are not this phrase.
 */
export function phraseLines(phrase: string, laidOut: readonly string[]): string[] | null {
  const starts: number[] = [];
  let position = 0;
  for (const line of laidOut.map((text) => text.trim()).filter((text) => text !== '')) {
    const found = phrase.indexOf(line, position);
    if (found < 0 || !isBlank(phrase.slice(position, found))) return null;
    starts.push(starts.length === 0 ? 0 : found);
    position = found + line.length;
  }
  if (starts.length === 0 || !isBlank(phrase.slice(position))) return null;
  return starts.map((start, index) => phrase.slice(start, starts[index + 1]));
}

/** The lines reached so far. The one after a full line is there at once, empty, so that the caret moves down. */
export function typedLines(lines: readonly string[], shown: number): string[] {
  const typed: string[] = [];
  let left = Math.max(0, shown);
  for (const line of lines) {
    const length = Array.from(line).length;
    typed.push(firstCharacters(line, left));
    if (left < length) break;
    left -= length;
  }
  return typed.length === 0 ? [''] : typed;
}
