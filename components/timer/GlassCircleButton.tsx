import type { ReactNode } from 'react';
import { Pressable, type PressableProps, StyleSheet } from 'react-native';
import { BlurView } from '@/components/controls/BlurView';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { androidShadow } from '@/lib/theme/shadows';

interface GlassCircleButtonProps extends Pick<PressableProps, 'tabIndex'> {
  size: number;
  onPress: () => void;
  accessibilityLabel: string;
  children: ReactNode;
}

export function GlassCircleButton(props: GlassCircleButtonProps) {
  const { size, onPress, accessibilityLabel, tabIndex, children } = props;
  const styles = useStyles();
  const { resolved } = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel}
      hitSlop={8}
      tabIndex={tabIndex}
      onPress={onPress}
      style={({ pressed }) => [circle, styles.shadow, pressed && styles.pressed]}
    >
      <BlurView intensity={30} tint={resolved} style={[circle, styles.face]}>
        {children}
      </BlurView>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    shadow: androidShadow(theme.SHADOW_INDIGO, 4, 0.08, 14),
    pressed: { opacity: 0.7 },
    face: {
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.GLASS_A60,
    },
  }),
);
