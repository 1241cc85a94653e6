/**
 * For a gesture that has taken over: a browser would still report a click on what lay under the finger when it went
 * down, as if the student had pressed that.
 */
export function dropPress(): void {
  const forget = () => {
    window.removeEventListener('click', drop, true);
    window.removeEventListener('pointerdown', forget, true);
  };
  const drop = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
    forget();
  };
  window.addEventListener('click', drop, true);
  // Some browsers report none: the next press is a new one.
  window.addEventListener('pointerdown', forget, true);
}
