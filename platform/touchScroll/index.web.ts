/**
 * For a gesture that began by holding: a browser would take the finger's next movement for scrolling and end the
 * gesture. Returns the function that lets fingers scroll again.
 */
export function holdTouchScroll(): () => void {
  const hold = (event: TouchEvent) => {
    if (event.cancelable) event.preventDefault();
  };
  window.addEventListener('touchmove', hold, { passive: false });
  return () => window.removeEventListener('touchmove', hold);
}
