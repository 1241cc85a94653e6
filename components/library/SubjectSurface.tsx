import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { androidShadow } from '@/lib/theme/shadows';
import type { GradientPair } from '@/lib/theme/subjectGradients';

interface SubjectSurfaceProps {
  colour: string;
  grad: GradientPair;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The coloured card of a subject. */
export function SubjectSurface({ colour, grad, style, children }: SubjectSurfaceProps) {
  const styles = useStyles();
  const { resolved } = useTheme();
  const glow = resolved === 'light' && androidShadow(colour, 4, 0.16, 10);
  return (
    <View style={[styles.surface, { backgroundColor: colour }, glow, style]}>
      <LinearGradient colors={grad} start={{ x: 0.15, y: 0 }} end={{ x: 0.85, y: 1 }} style={styles.layer} />
      {resolved === 'dark' && <View style={[styles.layer, styles.dim]} />}
      {children}
    </View>
  );
}

const RADIUS = 16;

const useStyles = createThemedStyles((theme, scheme) => {
  const rim = scheme === 'light' ? 1.5 : 1;
  return StyleSheet.create({
    surface: { borderRadius: RADIUS, borderWidth: rim, borderColor: theme.GLASS_A40 },
    layer: { ...StyleSheet.absoluteFill, borderRadius: RADIUS - rim, pointerEvents: 'none' },
    dim: { backgroundColor: theme.SUBJECT_CARD_DIM },
  });
});
