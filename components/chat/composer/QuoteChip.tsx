import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useStore } from '@/components/controls/useStore';
import { createEasyThemedStyles } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { quoteChipLabel } from '@/lib/chat/quotes';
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

const useStyles = createEasyThemedStyles((theme, _, easy) =>
  StyleSheet.create({
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 12,
      marginTop: 10,
      paddingVertical: 7,
      paddingLeft: 10,
      paddingRight: 8,
      borderRadius: 10,
      borderLeftWidth: 3,
      borderLeftColor: theme.ACCENT,
      backgroundColor: easy?.surface ?? theme.FLAT_CONTROL_FILL,
    },
    text: { flex: 1, fontSize: 14, lineHeight: 20, color: theme.MODAL_SUBTEXT },
  }),
);
