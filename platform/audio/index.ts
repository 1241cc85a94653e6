import {
  type AudioStatus,
  createAudioPlayer as createPhonePlayer,
  type AudioPlayer as PhonePlayer,
  setAudioModeAsync,
} from 'expo-audio';
import { createPlayerStatus } from './playerStatus';
import { SOUNDS, type SoundName } from './sounds';
import type { AudioMode, AudioPlayer, LockScreenInfo, PlayerOptions, Sound, SoundPlayer } from './types';

export * from './types';

let allowsBackgroundRecording = false;

/** For the app's one ledger of modes alone: everybody else changes the mode through it. */
export function switchAudioMode(mode: AudioMode): Promise<void> {
  // Only recorders decide about it. A sound that comes between would end the recording as soon as the phone is locked.
  allowsBackgroundRecording = mode.allowsBackgroundRecording ?? allowsBackgroundRecording;
  const whole = { ...mode, allowsBackgroundRecording };
  // What a mode leaves out is the phone's to choose; only the package's types for browsers ask for all of it.
  return setAudioModeAsync(whole as Parameters<typeof setAudioModeAsync>[0]);
}

export function createSoundPlayer(name: SoundName): SoundPlayer {
  const player = createPhonePlayer(SOUNDS[name]);
  return { play: () => player.play(), release: () => end(player) };
}

/** `remove` alone would let it play on until its memory is collected. */
function end(player: PhonePlayer): void {
  player.remove();
  player.release();
}

/** Whose name and buttons the locked phone shows. It is one player at a time. */
let onLockScreen: PhonePlayer | null = null;

export function createAudioPlayer(first: Sound | null, { intervalMs }: PlayerOptions): AudioPlayer {
  let phone: PhonePlayer | null = null;
  let rate = 1;
  let lockScreen: LockScreenInfo | null = null;
  const status = createPlayerStatus();

  const heard = (update: AudioStatus) => {
    const { failed, loaded } = status.get();
    status.set({
      loaded: update.isLoaded || (loaded && update.isBuffering),
      playing: update.playing,
      buffering: update.isBuffering,
      positionSeconds: update.currentTime,
      durationSeconds: update.duration,
      finished: update.playbackState === 'ended',
      // Only the first report after a failure tells of it.
      failed: failed || !!update.error,
    });
    // Else it would play on by itself as soon as somebody goes back to an earlier moment.
    if (update.didJustFinish) phone?.pause();
  };

  const claimLockScreen = () => {
    if (!phone || !lockScreen) return;
    onLockScreen = phone;
    phone.setActiveForLockScreen(true, lockScreen);
  };

  const drop = () => {
    if (!phone) return;
    if (onLockScreen === phone) onLockScreen = null;
    phone.removeAllListeners('playbackStatusUpdate');
    // The service that shows the buttons hears of the end late, and would take the next player's away.
    if (lockScreen) phone.setActiveForLockScreen(false);
    end(phone);
    phone = null;
  };

  const replace = (sound: Sound | null) => {
    status.reset();
    if (!sound) return drop();
    if (phone) {
      phone.pause();
      phone.replace(sound);
      return;
    }
    phone = createPhonePlayer(sound, { updateInterval: intervalMs });
    phone.addListener('playbackStatusUpdate', heard);
    phone.setPlaybackRate(rate);
    claimLockScreen();
  };

  replace(first);
  return {
    play() {
      if (status.get().finished) phone?.seekTo(0);
      phone?.play();
      // Another player may have taken it since. Without it, Android ends what plays on a locked phone.
      if (onLockScreen !== phone) claimLockScreen();
    },
    pause: () => phone?.pause(),
    seekTo: async (seconds) => phone?.seekTo(seconds),
    setRate(next) {
      rate = next;
      phone?.setPlaybackRate(next);
    },
    replace,
    status: status.get,
    onStatus: status.watch,
    setLockScreen(info) {
      const shown = lockScreen !== null;
      lockScreen = info;
      if (info) claimLockScreen();
      else if (shown) phone?.setActiveForLockScreen(false);
    },
    release: drop,
  };
}
