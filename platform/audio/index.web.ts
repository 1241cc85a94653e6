import { SOUNDS, type SoundName } from './sounds';
import type { AudioMode, SoundPlayer } from './types';

export type { AudioMode, SoundPlayer } from './types';

/** Browsers see to it themselves. */
export async function switchAudioMode(_mode: AudioMode): Promise<void> {}

/** The bundler gives an address, or a record that holds it. */
const addressOf = (file: unknown): string =>
  typeof file === 'string' ? file : (file as { uri: string }).uri;

export function createSoundPlayer(name: SoundName): SoundPlayer {
  const sound = new Audio(addressOf(SOUNDS[name]));
  return {
    // A page that nobody has touched yet may not be heard, which is no failure of the sound's.
    play: () => void sound.play().catch(() => {}),
    release() {
      sound.pause();
      sound.removeAttribute('src');
    },
  };
}
