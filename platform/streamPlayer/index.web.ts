import type { StreamPlayer } from './types';

export type { StreamPlayer } from './types';

export const streamPlayer = (): StreamPlayer | null => null;
