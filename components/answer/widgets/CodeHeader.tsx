import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import { MONOSPACE } from '../markdownStyles';

export interface CodeHeaderProps {
  /** The code's language, as the student reads it. */
  label: string;
  ink: string;
  line: string;
  copied: boolean;
  onCopy: () => void;
  fullScreen: boolean;
  /** Opens the full screen, or closes it. */
  onResize: () => void;
}

export function CodeHeader({ label, ink, line, copied, onCopy, fullScreen, onResize }: CodeHeaderProps) {
  return (
    <View style={[styles.header, { borderColor: line }]}>
      <Text style={[styles.label, { color: ink }]} numberOfLines={1}>
        {label}
      </Text>
      <Pressable
        role="button"
        aria-label={t(fullScreen ? 'common.close' : 'code.full_screen')}
        hitSlop={8}
        onPress={onResize}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Glyph name={fullScreen ? 'x' : 'maximize-2'} size={fullScreen ? 18 : 15} color={ink} />
      </Pressable>
      <Pressable
        role="button"
        aria-label={t(copied ? 'code.copied' : 'code.copy_a11y')}
        hitSlop={8}
        onPress={onCopy}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Glyph name={copied ? 'check' : 'copy'} size={15} color={ink} />
        <Text style={[styles.copy, { color: ink }]}>{t(copied ? 'code.copied' : 'code.copy')}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 36,
    gap: 4,
    paddingLeft: 12,
    paddingRight: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  label: { flex: 1, fontFamily: MONOSPACE, fontSize: 12.5 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    minWidth: 36,
    minHeight: 36,
    paddingHorizontal: 6,
  },
  pressed: { opacity: 0.5 },
  copy: { fontSize: 13, fontWeight: '600' },
});
