import { StyleSheet, Text, View } from 'react-native';
import { Spinner } from '@/components/controls/Spinner';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';

/** Stands in place of a thread that is being read or laid out. */
export function LoadingNotice() {
  const styles = useStyles();
  return (
    <View role="status" style={styles.notice}>
      <Spinner color={useTheme().theme.ACCENT_INK} />
      <Text style={styles.text}>{t('chat.loading')}</Text>
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    notice: { alignItems: 'center', gap: 10, paddingVertical: 40 },
    text: { fontSize: 14.5, fontWeight: '500', color: theme.INK_DIM },
  }),
);
