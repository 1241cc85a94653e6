export interface KeyboardEvents {
  /** Height in points of the keyboard that now covers the foot of the window. */
  shown?: (height: number) => void;
  hidden?: () => void;
}

/** A touch screen's keyboard shrinks the visible part of a page; nothing else shrinks it by as much. */
const KEYBOARD_AT_LEAST = 120;

/** Here every scroll would count as a drag, the app's own too, and take the focus from a field that is typed in. */
export const DISMISS_BY_DRAG = 'none';

export function onKeyboard(events: KeyboardEvents): () => void {
  const viewport = window.visualViewport;
  if (!viewport) return () => {};
  let open = false;
  const look = () => {
    const height = window.innerHeight - viewport.height;
    if (height >= KEYBOARD_AT_LEAST) {
      open = true;
      events.shown?.(height);
    } else if (open) {
      open = false;
      events.hidden?.();
    }
  };
  viewport.addEventListener('resize', look);
  return () => viewport.removeEventListener('resize', look);
}

/** A button that was pressed with a key stays in focus: the student goes on from there. */
export function dismissKeyboard(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement) focused.blur();
}

/** Browsers bring their keyboard for whatever has the focus. */
export const openKeyboard = (field: { focus: () => void } | null): void => field?.focus();

/** For a sheet that opens: the function that it returns gives the focus back, unless something else has it by then. */
export function noteFocus(): () => void {
  const before = document.activeElement;
  return () => {
    const lost = document.activeElement === null || document.activeElement === document.body;
    if (lost && before instanceof HTMLElement) before.focus();
  };
}
