import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useStore } from '@/components/controls/useStore';
import { createEasyThemedStyles } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { quoteChipLabel } from '@/lib/chat/composer/quotes';
import { useChat } from '../ChatContext';

/** The passage that the next message asks about. */
export function QuoteChip() {
  const { quote } = useChat().composer;
  const passage = useStore(quote);
  const { theme } = useTheme();
  const styles = useStyles();
  if (passage === null) return null;
  return (
    <View style={styles.chip}>
      <View style={styles.surface}>
        <View style={styles.rule} />
      </View>
      <Text numberOfLines={1} style={styles.text}>
        {quoteChipLabel(passage)}
      </Text>
      <Pressable
        role="button"
        aria-label={t('chat.quote_remove')}
        hitSlop={14}
        onPress={() => quote.set(null)}
      >
        <Glyph name="x" size={16} color={theme.MODAL_SUBTEXT} />
      </Pressable>
    </View>
  );
}

const RULE = 3;

const useStyles = createEasyThemedStyles((theme, _, easy) =>
  StyleSheet.create({
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 12,
      marginTop: 10,
      paddingVertical: 7,
      paddingLeft: RULE + 10,
      paddingRight: 8,
    },
    surface: {
      ...StyleSheet.absoluteFill,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: easy?.surface ?? theme.FLAT_CONTROL_FILL,
    },
    // Not a border, which would bend around the corners.
    rule: { width: RULE, height: '100%', backgroundColor: theme.ACCENT },
    text: { flex: 1, fontSize: 14, lineHeight: 20, color: theme.MODAL_SUBTEXT },
  }),
);
