import { Pressable, StyleSheet } from 'react-native';
import { FittedText } from '@/components/controls/FittedText';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';

interface SheetButtonProps {
  label: string;
  icon: GlyphName;
  iconColor: string;
  fill: string;
  ink: string;
  onPress: () => void;
  disabled?: boolean;
  busy?: boolean;
}

export function SheetButton(props: SheetButtonProps) {
  const { label, icon, iconColor, fill, ink, onPress, disabled = false, busy = false } = props;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled || busy}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: fill },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {busy ? <Spinner size="small" color={iconColor} /> : <Glyph name={icon} size={16} color={iconColor} />}
      <FittedText minimumFontScale={0.75} style={[styles.label, { color: ink }]}>
        {label}
      </FittedText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    flex: 1,
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 6,
    borderRadius: 16,
  },
  label: { flexShrink: 1, fontSize: 15, fontWeight: '700' },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.45 },
});
