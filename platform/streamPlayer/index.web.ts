import type { StreamPlayer } from './types';

export type { StreamPlayer } from './types';

export const speakPlayer = (): StreamPlayer | null => null;
