import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { createAuthStyles } from '../authStyles';

/** The glass card that holds an account form. */
export function AuthCard({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return <View style={[useStyles().card, style]}>{children}</View>;
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({
    card: {
      gap: 14,
      padding: 18,
      borderRadius: 24,
      borderWidth: 1,
      borderColor: palette.GLASS_BORDER,
      backgroundColor: palette.GLASS_FILL,
    },
  }),
);
