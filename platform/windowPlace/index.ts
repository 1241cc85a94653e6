import type { View } from 'react-native';

/**
 * Tells where a view stands in the window, in points. A phone's own answer counts from below the status bar, though the
 * window lies under it and touches are counted from its top.
 */
export const placeInWindow = (
  view: View | null | undefined,
  tell: (x: number, y: number, width: number, height: number) => void,
): void => view?.measure((_left, _top, width, height, x, y) => tell(x, y, width, height));
