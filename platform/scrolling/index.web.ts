import type { ListDrags } from './types';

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

/** A list that hasn't moved for so long has come to rest, in milliseconds. */
const QUIET_MS = 150;

/** Tells when a finger or a wheel moves a list, which React Native for browsers doesn't. */
export function onListDrags(list: unknown, { began, rested }: ListDrags): () => void {
  if (!(list instanceof HTMLElement)) return () => {};
  let quiet: ReturnType<typeof setTimeout> | undefined;
  let touching = false;
  let moving = false;

  const wait = () => {
    clearTimeout(quiet);
    quiet = setTimeout(() => {
      if (touching) return;
      moving = false;
      rested();
    }, QUIET_MS);
  };
  const move = () => {
    if (!moving) began();
    moving = true;
    wait();
  };
  const listeners: Partial<Record<keyof HTMLElementEventMap, () => void>> = {
    wheel: move,
    touchmove() {
      touching = true;
      move();
    },
    touchend() {
      touching = false;
      if (moving) wait();
    },
    touchcancel() {
      touching = false;
      if (moving) wait();
    },
    scroll() {
      if (moving) wait();
    },
  };
  for (const [name, listener] of Object.entries(listeners)) {
    list.addEventListener(name, listener, { passive: true });
  }
  return () => {
    clearTimeout(quiet);
    for (const [name, listener] of Object.entries(listeners)) list.removeEventListener(name, listener);
  };
}

/**
 * A browser scrolls to whatever gets the focus, also in an area that shows only a part of itself and has a way of its own
 * to move. This undoes the scrolling and tells how far the area would have to move instead.
 */
export function onScrolledToFocus(area: unknown, move: (right: number, down: number) => void): () => void {
  if (!(area instanceof HTMLElement)) return () => {};
  const undo = () => {
    const { scrollLeft, scrollTop } = area;
    if (scrollLeft === 0 && scrollTop === 0) return;
    area.scrollTo(0, 0);
    move(scrollLeft, scrollTop);
  };
  area.addEventListener('scroll', undo);
  return () => area.removeEventListener('scroll', undo);
}
