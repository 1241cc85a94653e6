import type { PictureFile } from './types';

export type { PictureFile } from './types';
export type LoadedPicture = { loaded: PictureFile };

/** Tests make `load` wait or fail. */
export const pictures = {
  load: async (file: PictureFile): Promise<LoadedPicture> => ({ loaded: file }),
};

export const loadPicture = (file: PictureFile): Promise<LoadedPicture> => pictures.load(file);
export const Picture = () => null;
