import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { onKeyboard } from '@/platform/keyboard';

/** How much of the window's foot the keyboard covers, in points; 0 while it is hidden. */
export function useKeyboardHeight(): number {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useEffect(() => onKeyboard({ shown: setHeight, hidden: () => setHeight(0) }), []);
  return height > 0 ? height + bottom : 0;
}
