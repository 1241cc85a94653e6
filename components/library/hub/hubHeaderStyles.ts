import { StyleSheet } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import type { ThemePalette } from '@/lib/theme/palettes';
import { androidShadow } from '@/lib/theme/shadows';

/** The headers of the pages that the library leads to. */
export const useHubHeaderStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    header: { paddingTop: 10, paddingHorizontal: 20, paddingBottom: 6 },
    backPill: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: 6,
      height: 42,
      borderRadius: 21,
      paddingLeft: 12,
      paddingRight: 16,
      marginBottom: 14,
      backgroundColor: theme.HEADER_GLASS_FILL,
      borderWidth: 1,
      borderColor: theme.HEADER_GLASS_BORDER,
      ...androidShadow(theme.SHADOW_PLUM, 1, 0.06, 4),
    },
    backLabel: { fontSize: 16, fontWeight: '500', letterSpacing: -0.2, color: theme.BACK_LABEL },
    backLabelFit: { flexShrink: 1 },
    title: {
      fontSize: 34,
      fontWeight: '700',
      lineHeight: 35.7,
      // Letters such as "g" reach below a line that is this tight, and phones cut a text at its edge.
      paddingBottom: 4,
      marginBottom: -4,
      letterSpacing: 0.3,
      color: theme.TEXT_PRIMARY_ALT,
    },
    count: { fontSize: 14, fontWeight: '500', letterSpacing: -0.1, color: theme.TEXT_TITLE_SUB },
    headerBg: { position: 'absolute', left: 0, right: 0, overflow: 'hidden' },
  }),
);

/** Rows of two lines with a divider: recordings, and the topics beside a chat. */
export const sessionRowStyles = (theme: ThemePalette, dividerHeight: number) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 13,
      paddingVertical: 10,
      paddingHorizontal: 14,
      minHeight: 64,
    },
    rowDivider: { height: dividerHeight, marginHorizontal: 14, backgroundColor: theme.ROW_DIVIDER },
    cardTitle: {
      fontSize: 16,
      fontWeight: '600',
      lineHeight: 20,
      letterSpacing: -0.3,
      color: theme.TEXT_PRIMARY_ALT,
    },
    cardSub: {
      marginTop: 4,
      fontSize: 12.5,
      fontWeight: '500',
      letterSpacing: -0.1,
      color: theme.CARD_SUBTEXT,
    },
  });
