const viewWidth = (): number => document.documentElement.clientWidth;

/** A wider view has taller pages: what was at its top when the window turned is brought back there. */
export function keepReadersPlace(boxes: readonly HTMLElement[]): void {
  let width = viewWidth();
  let place: { box: HTMLElement; above: number } | null = null;

  window.addEventListener(
    'scroll',
    () => {
      if (viewWidth() !== width) return;
      const box = boxes.find((candidate) => candidate.getBoundingClientRect().bottom > 0);
      if (!box) return;
      const { top, height } = box.getBoundingClientRect();
      place = { box, above: -top / height };
    },
    { passive: true },
  );
  window.addEventListener('resize', () => {
    if (viewWidth() === width) return;
    width = viewWidth();
    if (!place) return;
    const { top, height } = place.box.getBoundingClientRect();
    window.scrollBy(0, top + place.above * height);
  });
}
