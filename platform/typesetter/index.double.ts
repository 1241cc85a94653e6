import { readTex } from './engine';
import type { Typesetter } from './types';

export type { SvgNode, Typesetter } from './types';

/** The real typesetter, which needs no device. */
export const typesetter: Typesetter = {
  isLoaded: () => true,
  load: async () => {},
  read: readTex,
};
