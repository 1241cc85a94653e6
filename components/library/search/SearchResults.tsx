import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { displayTopicTitle, topicEntryParams } from '@/lib/chat/topicEntry';
import { formatAgo } from '@/lib/library/formatAgo';
import { useLibrary, useLibraryState } from '../LibraryContext';

/** What a search found, in place of the library's sections. */
export function SearchResults() {
  const styles = useStyles();
  const { openChat, loadAllTopics } = useLibrary();
  const view = useLibraryState((library) => library.searchView);
  switch (view.kind) {
    case 'idle':
      return null;
    case 'loading':
      return (
        <View style={styles.state}>
          <ActivityIndicator />
          <Text style={styles.line}>{t('library.search_loading')}</Text>
        </View>
      );
    case 'failed':
      return (
        <View style={styles.state}>
          <Text style={styles.line}>{t('library.search_failed')}</Text>
          <Text style={styles.line}>{view.message}</Text>
          <Pressable role="button" onPress={() => void loadAllTopics()} style={styles.row}>
            <Text style={styles.title}>{t('library.retry')}</Text>
          </Pressable>
        </View>
      );
    case 'no-topics':
      return <Text style={styles.line}>{t('library.search_no_topics')}</Text>;
    case 'no-matches':
      return <Text style={styles.line}>{t('library.search_no_match', { query: view.query })}</Text>;
    case 'results':
      return view.topics.map((topic) => (
        <Pressable
          key={topic.id}
          role="button"
          onPress={() => openChat(topicEntryParams(topic))}
          style={styles.row}
        >
          <Text style={styles.title}>{displayTopicTitle(topic.title)}</Text>
          <Text style={styles.line}>{formatAgo(topic.updated_at)}</Text>
        </Pressable>
      ));
  }
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    state: { alignItems: 'center', gap: 8, paddingVertical: 24 },
    row: { minHeight: 44, justifyContent: 'center', paddingVertical: 8 },
    title: { fontSize: 16, fontWeight: '600', color: theme.TEXT_PRIMARY },
    line: { fontSize: 14, color: theme.TEXT_SECONDARY },
  }),
);
