import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { t } from '@/i18n';
import type { NotionPage } from '@/lib/backend/notion';

interface NotionPageNameProps {
  page: NotionPage;
  style: StyleProp<TextStyle>;
}

/** A page of the student's Notion, as it is listed there. */
export const NotionPageName = ({ page: { icon, title }, style }: NotionPageNameProps) => (
  <View style={styles.page}>
    <Text aria-hidden importantForAccessibility="no" style={styles.icon}>
      {icon ?? '📄'}
    </Text>
    <Text numberOfLines={2} style={[style, styles.title]}>
      {title || t('notion.untitled')}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  page: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  icon: { fontSize: 18 },
  title: { flexShrink: 1 },
});
