import type { StreamPlayer } from './types';

export type { StreamPlayer } from './types';

/** The player of a test's build, if it has one. */
export const build: { player: StreamPlayer | null } = { player: null };

export const speakPlayer = (): StreamPlayer | null => build.player;
