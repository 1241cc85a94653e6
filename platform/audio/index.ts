import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import { SOUNDS, type SoundName } from './sounds';
import type { AudioMode, SoundPlayer } from './types';

export type { AudioMode, SoundPlayer } from './types';

/** For the app's one ledger of modes alone: everybody else changes the mode through it. */
export const switchAudioMode = (mode: AudioMode): Promise<void> =>
  // What a mode leaves out is the phone's to choose; only the package's types for browsers ask for all of it.
  setAudioModeAsync(mode as Parameters<typeof setAudioModeAsync>[0]);

export function createSoundPlayer(name: SoundName): SoundPlayer {
  const player = createAudioPlayer(SOUNDS[name]);
  return { play: () => player.play(), release: () => player.remove() };
}
