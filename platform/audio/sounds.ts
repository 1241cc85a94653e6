/** The app's own sounds. Written by scripts/sounds.mts. */
export const SOUNDS = {
  'timer-chime': require('../../assets/sounds/timer-chime.wav'),
  silence: require('../../assets/sounds/silence.wav'),
};

export type SoundName = keyof typeof SOUNDS;
