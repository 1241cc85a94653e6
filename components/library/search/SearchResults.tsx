import { Pressable, StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { Store } from '@/lib/controls/store';
import { useLibrary, useLibraryState } from '../LibraryContext';
import { ChatSearchResults } from './ChatSearchResults';
import { SearchNotice } from './SearchNotice';
import { TopicResults } from './TopicResults';

interface SearchResultsProps {
  /** How far the library is scrolled. */
  scrolled: Store<number>;
}

/** What a search found, in place of the library's sections. */
export function SearchResults({ scrolled }: SearchResultsProps) {
  const view = useLibraryState((library) => library.searchView);
  const query = useLibraryState((library) => library.query);
  switch (view.kind) {
    case 'idle':
      return null;
    case 'loading':
      return <SearchNotice busy text={t('library.search_loading')} />;
    case 'failed':
      return <TopicsMissing reason={view.message} />;
    case 'no-topics':
      return <SearchNotice glyph="search" text={t('library.search_no_topics')} />;
    case 'no-matches':
    case 'results':
      return (
        <>
          {view.kind === 'results' && <TopicResults topics={view.topics} scrolled={scrolled} />}
          <ChatSearchResults query={query} topicsFound={view.kind === 'results'} />
        </>
      );
  }
}

function TopicsMissing({ reason }: { reason: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { loadAllTopics } = useLibrary();
  return (
    <SearchNotice glyph="cloud-off" text={t('library.search_failed')}>
      <Text numberOfLines={3} style={styles.reason}>
        {reason}
      </Text>
      <Pressable
        role="button"
        onPress={() => void loadAllTopics()}
        style={({ pressed }) => [styles.retry, pressed && styles.pressed]}
      >
        <Glyph name="refresh-cw" size={16} color={theme.ACCENT_INK} />
        <Text style={styles.retryText}>{t('library.retry')}</Text>
      </Pressable>
    </SearchNotice>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    reason: { fontSize: 13, lineHeight: 18, textAlign: 'center', color: theme.MODAL_SUBTEXT },
    retry: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginTop: 4,
      paddingHorizontal: 20,
      borderRadius: 22,
      backgroundColor: theme.ACCENT_SOFT,
    },
    retryText: { fontSize: 16, fontWeight: '600', color: theme.ACCENT_INK },
    pressed: { opacity: 0.6 },
  }),
);
