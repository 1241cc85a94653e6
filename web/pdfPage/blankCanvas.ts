/** A side of the small copy that stands for the whole canvas. */
const PROBE_SIZE = 24;
/** From here on a colour counts as white. */
const WHITE = 250;
/** Rows that are read at once, so that a large canvas isn't copied whole. */
const STRIP_ROWS = 128;

/** Red, green, blue and opacity of each pixel: whether nothing but white and nothing can be seen. */
export function isBlankPixels(data: ArrayLike<number>): boolean {
  const white = (place: number) => Number(data[place]) >= WHITE;
  for (let at = 0; at < data.length; at += 4) {
    if (data[at + 3] !== 0 && !(white(at) && white(at + 1) && white(at + 2))) return false;
  }
  return true;
}

/**
 * Some phones run out of graphics memory without a word, and leave the canvas empty. A small copy tells at once about
 * most pages; a few words on a title page are lost in it, so what looks blank there is read in full.
 */
export function isBlankCanvas(canvas: HTMLCanvasElement): boolean {
  const probe = document.createElement('canvas');
  probe.width = PROBE_SIZE;
  probe.height = PROBE_SIZE;
  const context = probe.getContext('2d');
  if (!context) return false;
  context.drawImage(canvas, 0, 0, PROBE_SIZE, PROBE_SIZE);
  const { data } = context.getImageData(0, 0, PROBE_SIZE, PROBE_SIZE);
  freeCanvas(probe);
  return isBlankPixels(data) && isBlankThroughout(canvas);
}

function isBlankThroughout(canvas: HTMLCanvasElement): boolean {
  const context = canvas.getContext('2d');
  for (let row = 0; context && row < canvas.height; row += STRIP_ROWS) {
    const rows = Math.min(STRIP_ROWS, canvas.height - row);
    if (!isBlankPixels(context.getImageData(0, row, canvas.width, rows).data)) return false;
  }
  return true;
}

/** Gives the canvas's memory back at once, instead of whenever the browser gets to it. */
export function freeCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = 0;
  canvas.height = 0;
}
