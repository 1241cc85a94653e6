import { post } from './app';

/** The picture as soon as it can be shown; null when it can't. */
export function loadPicture(address: string): Promise<HTMLImageElement | null> {
  const picture = new Image();
  return new Promise((resolve) => {
    picture.onload = () => resolve(picture);
    picture.onerror = () => resolve(null);
    picture.src = address;
  });
}

/** Null where the canvas can't be encoded. */
export const jpegOf = (canvas: HTMLCanvasElement): Promise<Blob | null> =>
  new Promise((resolve) => {
    try {
      canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY);
    } catch {
      resolve(null);
    }
  });

/** Hands a drawn page to the app, which saves it for the next time. */
export function sendPicture(n: number, jpeg: Blob, sent: () => void): void {
  const reader = new FileReader();
  reader.onload = () => {
    const address = String(reader.result);
    post({ type: 'snap', n, data: address.slice(address.indexOf(',') + 1) });
    sent();
  };
  reader.readAsDataURL(jpeg);
}
