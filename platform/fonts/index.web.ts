import { isLoaded, loadAsync } from 'expo-font';
import { type FontFace, fontFiles } from './files';

export type { FontFace } from './files';

export const fontReady = (face: FontFace): boolean => isLoaded(face);

export async function loadFonts(faces: readonly FontFace[]): Promise<void> {
  await loadAsync(Object.fromEntries(faces.map((face) => [face, fontFiles[face]])));
  // A browser takes every file for the normal weight and thickens a bold face once more, unless the face claims all
  // weights.
  document.fonts.forEach((loaded) => {
    if (faces.some((face) => loaded.family.includes(face))) loaded.weight = '100 900';
  });
}
