import { View, type ViewProps } from 'react-native';
import { useKeyboardHeight } from './useKeyboardHeight';

/**
 * Keeps what it holds above the keyboard. React Native's own view for it reads the keyboard's place from a window that
 * ends at the system's bars, and leaves a gap behind in one that lies under them.
 */
export function AboveKeyboard({ style, ...view }: ViewProps) {
  const height = useKeyboardHeight();
  return <View {...view} style={[style, height > 0 && { paddingBottom: height }]} />;
}
