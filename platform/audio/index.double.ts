import type { SoundName } from './sounds';
import type { AudioMode, SoundPlayer } from './types';

export type { AudioMode, SoundPlayer } from './types';

/** What a test's phone was told to do with its sound, in order. */
export const audio = {
  modes: [] as AudioMode[],
  heard: [] as string[],
  /** Set, the phone refuses the next change of mode with it. */
  refusal: null as Error | null,
  reset() {
    audio.modes = [];
    audio.heard = [];
    audio.refusal = null;
  },
};

export async function switchAudioMode(mode: AudioMode): Promise<void> {
  audio.modes.push(mode);
  const { refusal } = audio;
  audio.refusal = null;
  if (refusal) throw refusal;
}

export const createSoundPlayer = (name: SoundName): SoundPlayer => ({
  play: () => void audio.heard.push(`play ${name}`),
  release: () => void audio.heard.push(`release ${name}`),
});
