import { StyleSheet } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';

export const useTranscriptStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    heading: {
      marginTop: 28,
      marginBottom: 6,
      fontSize: 18,
      fontWeight: '700',
      color: theme.TEXT_PRIMARY_DEEP,
    },
    body: { marginTop: 8, fontSize: 17, lineHeight: 27, color: theme.TEXT_PRIMARY_DEEP },
  }),
);
