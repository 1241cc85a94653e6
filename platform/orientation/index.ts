import { Dimensions } from 'react-native';

interface OrientationLock {
  lock(to: 'portrait' | 'free'): Promise<void>;
}

let facility: OrientationLock | null | undefined;

/** Some builds come without the module; then nothing is ever locked. */
export function orientationLock(): OrientationLock | null {
  if (facility === undefined) {
    try {
      const Screen = require('expo-screen-orientation') as typeof import('expo-screen-orientation');
      facility = {
        lock: (to) =>
          Screen.lockAsync(
            to === 'portrait' ? Screen.OrientationLock.PORTRAIT_UP : Screen.OrientationLock.DEFAULT,
          ),
      };
    } catch {
      facility = null;
    }
  }
  return facility;
}

/** The shorter side of the whole screen (not of the app's window) in points. */
export function shorterScreenSide(): number {
  const { width, height } = Dimensions.get('screen');
  return Math.min(width, height);
}
