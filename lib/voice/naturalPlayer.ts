import { PLAYBACK_AUDIO_MODE, setAudioModeAsync } from '@/lib/controls/audioMode';
import { holdSummaryPlaying } from '@/lib/study/summary/summaryPlaying';
import { type AudioPlayer, createAudioPlayer, type PlayerStatus } from '@/platform/audio';
import type { ClipPlayer, PieceRequest } from './naturalVoice';

const STATUS_MS = 100;
/** A clip that isn't heard by then won't be. */
const START_MS = 15_000;

/** Plays the clips of the backend's voice, for as long as the app runs. */
export function createClipPlayer(): ClipPlayer {
  let player: AudioPlayer | null = null;
  let current: (PieceRequest & { begun: boolean }) | null = null;
  let watchdog: ReturnType<typeof setTimeout> | undefined;
  let release: (() => void) | null = null;

  /** Ends the clip, and tells whoever asked for it. */
  function end(how: 'onDone' | 'onError'): void {
    clearTimeout(watchdog);
    const ended = current;
    current = null;
    ended?.[how]();
  }

  function heard({ loaded, playing, finished, failed, positionSeconds }: PlayerStatus) {
    if (!current) return;
    if (failed) return end('onError');
    if (!loaded) return;
    if (!current.begun) {
      current.begun = true;
      // A player that can't go there reads the sentence from its beginning.
      if (current.from > 0) player?.seekTo(current.from).catch(() => {});
      if (!current.paused) player?.play();
      return;
    }
    if (finished) return end('onDone');
    if (!playing) return;
    clearTimeout(watchdog);
    current.onTick(positionSeconds);
  }

  return {
    play(url, request) {
      // A phone that refuses the mode plays in the one that it has.
      setAudioModeAsync(PLAYBACK_AUDIO_MODE).catch(() => {});
      release ??= holdSummaryPlaying();
      clearTimeout(watchdog);
      current = { ...request, begun: false };
      if (!request.paused) watchdog = setTimeout(() => end('onError'), START_MS);
      try {
        if (!player) {
          player = createAudioPlayer(null, { intervalMs: STATUS_MS });
          player.onStatus(heard);
        }
        player.setRate(request.rate);
        player.replace({ uri: url });
      } catch {
        end('onError');
      }
    },
    pause() {
      clearTimeout(watchdog);
      if (current) current.paused = true;
      player?.pause();
    },
    resume() {
      if (!current) return;
      current.paused = false;
      player?.play();
    },
    setRate: (rate) => player?.setRate(rate),
    stop() {
      clearTimeout(watchdog);
      current = null;
      player?.replace(null);
      release?.();
      release = null;
    },
  };
}

export const naturalPlayer = createClipPlayer();
