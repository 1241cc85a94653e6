import { Vibration } from 'react-native';

/** Shakes the phone for so many milliseconds. */
export const vibrate = (ms: number): void => Vibration.vibrate([0, ms]);
