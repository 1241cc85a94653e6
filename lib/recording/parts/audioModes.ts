import type { AudioMode } from '@/platform/audio';

export const RECORDING_AUDIO_MODE: AudioMode = {
  allowsRecording: true,
  playsInSilentMode: true,
  allowsBackgroundRecording: true,
};

/** Without the permission to notify, the phone lets nobody record behind other apps. */
export const FOREGROUND_RECORDING_AUDIO_MODE: AudioMode = {
  ...RECORDING_AUDIO_MODE,
  allowsBackgroundRecording: false,
};

/**
 * Android's recorder goes on by itself when the app comes back to the screen, even when the student has paused it, unless
 * it may record in the background.
 */
export const PAUSED_AUDIO_MODE: AudioMode = {
  allowsRecording: false,
  playsInSilentMode: true,
  allowsBackgroundRecording: true,
};

export const PLAYBACK_AUDIO_MODE: AudioMode = {
  allowsRecording: false,
  playsInSilentMode: true,
  shouldPlayInBackground: true,
  interruptionMode: 'doNotMix',
};
