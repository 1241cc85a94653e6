import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/**
 * For lists whose place is remembered. A browser tells of the end of a movement a moment later, and says 0 when another
 * page covers the list by then.
 */
export const onScrolled =
  (tell: (x: number, y: number) => void) =>
  ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void => {
    const { contentOffset, layoutMeasurement } = nativeEvent;
    if (layoutMeasurement.height > 0) tell(contentOffset.x, contentOffset.y);
  };
