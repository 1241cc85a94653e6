import { orientationLock, shorterScreenSide } from '@/platform/orientation';

/** Shorter side of the screen, in points, from which a device counts as a tablet. */
export const ANDROID_TABLET_MIN_SIDE = 600;

/** "map" is the one screen that turns freely on phones. */
export type OrientationScreen = 'app' | 'map';

export const isTablet = (): boolean => shorterScreenSide() >= ANDROID_TABLET_MIN_SIDE;

export function orientationFor(
  screen: OrientationScreen,
  tablet: boolean,
  canLock: boolean,
): 'portrait' | 'free' | 'none' {
  if (!canLock || tablet) return 'none';
  return screen === 'map' ? 'free' : 'portrait';
}

export function applyOrientation(screen: OrientationScreen): void {
  const facility = orientationLock();
  const decision = orientationFor(screen, isTablet(), facility !== null);
  // A system that refuses the lock (split screen does) leaves the app usable in any orientation.
  if (decision !== 'none') facility?.lock(decision).catch(() => {});
}
