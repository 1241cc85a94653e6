import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, StyleSheet, View } from 'react-native';
import { FittedText } from '@/components/controls/FittedText';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import type { OnboardingPreset } from '@/lib/signup/presets';
import { gradFor } from '@/lib/theme/subjectGradients';
import { createAuthStyles } from '../authStyles';

interface SubjectTileProps {
  preset: OnboardingPreset;
  picked: boolean;
  onToggle: () => void;
}

/** A subject to tick. */
export function SubjectTile({ preset, picked, onToggle }: SubjectTileProps) {
  const styles = useStyles();
  const name = t(preset.key);
  return (
    <Pressable
      role="checkbox"
      aria-checked={picked}
      aria-label={name}
      onPress={onToggle}
      style={({ pressed }) => [styles.tile, picked && styles.picked, pressed && styles.pressed]}
    >
      {picked && (
        <LinearGradient
          colors={gradFor(preset.hue, 'light')}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={styles.gradient}
        />
      )}
      <View style={[styles.dot, { backgroundColor: picked ? '#fff' : preset.hue }]} />
      <FittedText style={[styles.name, picked && styles.pickedName]}>{name}</FittedText>
      {picked && <Glyph name="check" size={16} color="#fff" />}
    </Pressable>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({
    tile: {
      minWidth: '46%',
      flexGrow: 1,
      flexBasis: '46%',
      height: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 14,
      overflow: 'hidden',
      borderRadius: 16,
      borderWidth: 1,
      borderColor: palette.GLASS_A85,
      backgroundColor: palette.GLASS_A62,
    },
    picked: { borderColor: palette.GLASS_A40 },
    pressed: { transform: [{ scale: 0.97 }] },
    gradient: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
    dot: { width: 10, height: 10, borderRadius: 5 },
    name: { flex: 1, fontSize: 15, fontWeight: '600', color: palette.TEXT_PRIMARY },
    pickedName: { color: '#fff' },
  }),
);
