import { useCallback, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/** A figure's width in points, 0 until it has been laid out, and the handler that measures it. */
export function useFigureWidth(): [width: number, onLayout: (event: LayoutChangeEvent) => void] {
  const [width, setWidth] = useState(0);
  return [width, useCallback((event) => setWidth(event.nativeEvent.layout.width), [])];
}
