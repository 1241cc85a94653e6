import { View, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useKeyboardHeight } from './useKeyboardHeight';

interface AboveKeyboardProps extends ViewProps {
  /** What it holds leaves more room at its foot than the system's bar needs, and an open keyboard covers that bar. */
  reachesFoot?: boolean;
}

/**
 * Keeps what it holds above the keyboard. React Native's own view for it reads the keyboard's place from a window that
 * ends at the system's bars, and leaves a gap behind in one that lies under them.
 */
export function AboveKeyboard({ reachesFoot = false, style, ...view }: AboveKeyboardProps) {
  const height = useKeyboardHeight();
  const { bottom } = useSafeAreaInsets();
  const covered = reachesFoot ? height - bottom : height;
  return <View {...view} style={[style, height > 0 && { paddingBottom: covered }]} />;
}
