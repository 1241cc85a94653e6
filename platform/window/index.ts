import { Dimensions, type LayoutChangeEvent, type View } from 'react-native';

/**
 * Tells where a view stands in the window, in points. A phone's own answer counts from below the status bar, though the
 * window lies under it and touches are counted from its top.
 */
export const placeInWindow = (
  view: View | null | undefined,
  tell: (x: number, y: number, width: number, height: number) => void,
): void => view?.measure((_left, _top, width, height, x, y) => tell(x, y, width, height));

/**
 * For the layout of the view that fills the window. Before version 15, Android gives the window's height without the
 * system's bars, though the app is drawn under them.
 */
export function noteWindowSize({ nativeEvent: { layout } }: LayoutChangeEvent): void {
  const { width, height } = layout;
  const window = Dimensions.get('window');
  if (Math.abs(window.width - width) < 1 && Math.abs(window.height - height) < 1) return;
  Dimensions.set({ window: { ...window, width, height }, screen: Dimensions.get('screen') });
}
