/** A side of the small copy that stands for the whole canvas. */
const PROBE_SIZE = 24;
/** From here on a colour counts as white. */
const WHITE = 250;

/** Red, green, blue and opacity of each pixel: whether nothing but white and nothing can be seen. */
export function isBlankPixels(data: ArrayLike<number>): boolean {
  for (let at = 0; at < data.length; at += 4) {
    const seen = data[at + 3] !== 0;
    const white = [0, 1, 2].every((colour) => Number(data[at + colour]) >= WHITE);
    if (seen && !white) return false;
  }
  return true;
}

/** Some phones run out of graphics memory without a word, and leave the canvas empty. */
export function isBlankCanvas(canvas: HTMLCanvasElement): boolean {
  const probe = document.createElement('canvas');
  probe.width = PROBE_SIZE;
  probe.height = PROBE_SIZE;
  const context = probe.getContext('2d');
  if (!context) return false;
  context.drawImage(canvas, 0, 0, PROBE_SIZE, PROBE_SIZE);
  const { data } = context.getImageData(0, 0, PROBE_SIZE, PROBE_SIZE);
  freeCanvas(probe);
  return isBlankPixels(data);
}

/** Gives the canvas's memory back at once, instead of whenever the browser gets to it. */
export function freeCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = 0;
  canvas.height = 0;
}
