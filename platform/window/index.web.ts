import type { View } from 'react-native';

export const placeInWindow = (
  view: View | null | undefined,
  tell: (x: number, y: number, width: number, height: number) => void,
): void => view?.measureInWindow(tell);

/** Browsers know how large their window is. */
export const noteWindowSize = undefined;
