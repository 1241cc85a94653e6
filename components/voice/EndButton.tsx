import { Pressable, StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';

interface EndButtonProps {
  label: string;
  /** Ends a conversation that is still going on. */
  end?: boolean;
  onPress: () => void;
  ink: string;
  ground: string;
}

export function EndButton({ label, end = false, onPress, ink, ground }: EndButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={end ? t('speakbar.end_a11y') : label}
      onPress={onPress}
      style={({ pressed }) => [styles.pill, { backgroundColor: ink }, pressed && styles.pressed]}
    >
      <Glyph name="x" size={16} color={ground} />
      <Text style={[styles.label, { color: ground }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 14,
    paddingRight: 18,
    borderRadius: 22,
  },
  pressed: { opacity: 0.85 },
  label: { fontSize: 15, fontWeight: '700' },
});
