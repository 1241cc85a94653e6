import type { UseAuthorisedPicture } from './types';

export type { AuthorisedSource, DrawableSource } from './types';

/** Android's image elements send the header themselves. */
export const useAuthorisedPicture: UseAuthorisedPicture = (source) => source;
