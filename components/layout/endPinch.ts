import type { GestureStateManager, GestureTouchEvent } from 'react-native-gesture-handler';

/**
 * Ends a pinch with the first finger that lifts, for `onTouchesUp`. Android would go on around the other one, and what
 * is zoomed would jump there.
 */
export function endPinch(_: GestureTouchEvent, pinch: GestureStateManager): void {
  'worklet';
  pinch.end();
}
