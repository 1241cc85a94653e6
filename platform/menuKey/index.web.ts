/**
 * A keyboard's menu key, Shift+F10 and the right mouse button ask for the menu of the thing that they are used on.
 * Returns the function that stops listening.
 */
export function onMenuKey(view: unknown, open: () => void): () => void {
  if (!(view instanceof HTMLElement)) return () => {};
  const answer = (event: MouseEvent) => {
    event.preventDefault();
    // Some browsers report a held finger as well, which opens the menu by itself.
    if ((event as PointerEvent).pointerType !== 'touch') open();
  };
  view.addEventListener('contextmenu', answer);
  return () => view.removeEventListener('contextmenu', answer);
}
