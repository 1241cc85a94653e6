import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

interface GlassPillProps {
  /** How a system with glass of its own would draw it. */
  glassEffectStyle?: 'regular' | 'clear';
  style?: StyleProp<ViewStyle>;
  /** The ground where the system draws no glass of its own, which is so on every platform that the app runs on. */
  fallbackStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export const GlassPill = ({ style, fallbackStyle, children }: GlassPillProps) => (
  <View style={[style, fallbackStyle]}>{children}</View>
);
