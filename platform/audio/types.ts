/** How the app's sound gets along with the phone and its other apps. What is left out has the phone's default. */
export interface AudioMode {
  allowsRecording?: boolean;
  playsInSilentMode?: boolean;
  allowsBackgroundRecording?: boolean;
  shouldPlayInBackground?: boolean;
  interruptionMode?: 'mixWithOthers' | 'doNotMix' | 'duckOthers';
}

export interface SoundPlayer {
  play(): void;
  /** Ends the sound and frees what it took. */
  release(): void;
}
