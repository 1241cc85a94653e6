import { Pressable, StyleSheet, Text, View } from 'react-native';
import { REPLY_ICON_GLYPH, REPLY_ICON_INDENT, REPLY_ICON_STYLE } from '@/components/chat/rows/ReplyIcon';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';
import { useTheme } from '@/components/theme/ThemeProvider';

export interface SummaryAction {
  key: string;
  glyph: GlyphName;
  label: string;
  hint?: string;
  disabled?: boolean;
  busy?: boolean;
  onPress: () => void;
}

interface SummaryActionsProps {
  notice?: string;
  actions: readonly SummaryAction[];
}

/** Small quiet actions under a text, whose first glyph stands at the text's edge. */
export function SummaryActions({ notice, actions }: SummaryActionsProps) {
  const { theme } = useTheme();
  return (
    <View>
      {notice !== undefined && <Text style={[styles.notice, { color: theme.MODAL_SUBTEXT }]}>{notice}</Text>}
      <View style={styles.row}>
        {actions.map(({ key, glyph, label, hint, disabled = false, busy = false, onPress }) => (
          <Pressable
            key={key}
            role="button"
            aria-label={label}
            accessibilityHint={hint}
            aria-disabled={disabled}
            aria-busy={busy}
            disabled={disabled}
            onPress={onPress}
            style={({ pressed }) => [
              REPLY_ICON_STYLE,
              disabled && !busy && styles.disabled,
              pressed && styles.pressed,
            ]}
          >
            {busy ? (
              <Spinner size="small" color={theme.INK_DIM} />
            ) : (
              <Glyph name={glyph} size={REPLY_ICON_GLYPH} color={theme.INK_DIM} />
            )}
          </Pressable>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { marginTop: 6, fontSize: 11, lineHeight: 15 },
  row: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: REPLY_ICON_INDENT },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.6 },
});
