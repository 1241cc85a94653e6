import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';

interface ResultListProps {
  title: string;
  children: ReactNode;
}

/** One kind of results under its heading. */
export function ResultList({ title, children }: ResultListProps) {
  const styles = useStyles();
  return (
    <View style={styles.block}>
      <Text role="heading" style={styles.heading}>
        {title}
      </Text>
      <View style={styles.panel}>{children}</View>
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    block: { marginBottom: 20 },
    heading: {
      marginBottom: 8,
      marginLeft: 4,
      fontSize: 17,
      fontWeight: '700',
      letterSpacing: -0.2,
      color: theme.TEXT_PRIMARY,
    },
    panel: {
      overflow: 'hidden',
      borderRadius: 16,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.GLASS_FILL,
    },
  }),
);
