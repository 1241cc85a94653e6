function held(value: number, low: number, high: number): number {
  'worklet';
  return Math.min(high, Math.max(low, value));
}

/** The story that the pager rests on. */
export function pageAt(offset: number, width: number, count: number): number {
  'worklet';
  return width <= 0 ? 0 : held(Math.round(offset / width), 0, count - 1);
}

/** How full the bar of a story is while the pager stands at a position between stories. */
export function barFill(position: number, index: number): number {
  'worklet';
  return held(position - index + 1, 0, 1);
}

/** Where a tap on the picture leads: back on its left third, else onwards, and out of the last story. */
export function tapStep(index: number, count: number, x: number, width: number): number | 'done' {
  if (x < 0.35 * width) return Math.max(0, index - 1);
  return index >= count - 1 ? 'done' : index + 1;
}

/** The height of the coloured area above a story's words. */
export const tintHeight = (height: number, topInset: number): number =>
  Math.round(Math.max(300, Math.min(0.55 * height, 420 + topInset - 44)));

/** The widest column of stories, in points. */
export const STORY_COLUMN_MAX = 480;

export interface StoryColumn {
  /** The column stands as a card in the middle of a wide window. */
  framed: boolean;
  width: number;
  height: number;
  /** What the system's bar takes of the column's top. */
  topInset: number;
  /** Between the buttons and the column's foot. */
  footGap: number;
}

export function storyColumn(
  window: { width: number; height: number },
  insets: { top: number; bottom: number },
): StoryColumn {
  if (window.width <= STORY_COLUMN_MAX + 40) {
    const footGap = Math.max(insets.bottom, 16) + 14;
    return { framed: false, width: window.width, height: window.height, topInset: insets.top, footGap };
  }
  const height = Math.min(window.height - insets.top - insets.bottom - 32, 900);
  return { framed: true, width: STORY_COLUMN_MAX, height, topInset: 0, footGap: 16 };
}
