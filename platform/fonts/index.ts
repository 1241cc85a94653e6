import { isLoaded, loadAsync } from 'expo-font';
import { type FontFace, fontFiles } from './files';

export type { FontFace } from './files';

/** Whether text can be drawn with the face now. */
export const fontReady = (face: FontFace): boolean => isLoaded(face);

/** Makes the faces available to every text; fails when one of them can't be loaded. */
export async function loadFonts(faces: readonly FontFace[]): Promise<void> {
  await loadAsync(Object.fromEntries(faces.map((face) => [face, fontFiles[face]])));
}
