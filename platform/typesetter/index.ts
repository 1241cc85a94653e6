import type { Typesetter } from './types';

export type { SvgNode, Typesetter } from './types';

/** The phone has all its code at hand: only running it waits for the first formula. */
const engine = () => require('./engine') as typeof import('./engine');

export const typesetter: Typesetter = {
  isLoaded: () => true,
  load: async () => engine().warmUp(),
  read: (tex, display) => engine().readTex(tex, display),
};
