/**
 * Draws a text of one line smaller where it would be cut, down to a share of its size, which React Native for browsers
 * doesn't do. Returns the function that gives the text its own size back.
 */
export function keepFitted(text: unknown, smallest: number): () => void {
  if (!(text instanceof HTMLElement)) return () => {};
  const { fontSize } = text.style;
  const shrink = () => {
    text.style.fontSize = fontSize;
    if (text.scrollWidth <= text.clientWidth) return;
    const size = Number.parseFloat(getComputedStyle(text).fontSize);
    const share = Math.max(smallest, (text.clientWidth - 1) / text.scrollWidth);
    text.style.fontSize = `${size * share}px`;
  };
  shrink();
  const resizes = new ResizeObserver(shrink);
  // A text that was drawn smaller takes no more room than that, so its own size doesn't tell of new room.
  if (text.parentElement) resizes.observe(text.parentElement);
  return () => {
    resizes.disconnect();
    text.style.fontSize = fontSize;
  };
}
