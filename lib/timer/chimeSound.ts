import { createSoundPlayer } from '@/platform/audio';

export const CHIME_PLAY_MS = 1800;

/** Resolves when the chime has faded and its player is gone. */
export async function playTimerChime(): Promise<void> {
  const player = createSoundPlayer('timer-chime');
  try {
    player.play();
    await new Promise((resolve) => setTimeout(resolve, CHIME_PLAY_MS));
  } finally {
    player.release();
  }
}
