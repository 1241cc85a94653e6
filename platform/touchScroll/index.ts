/** A phone stops scrolling by itself as soon as a gesture begins. */
export const holdTouchScroll = (): (() => void) => () => {};
