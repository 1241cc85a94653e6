import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { displayTopicTitle, topicEntryParams } from '@/lib/chat/topicEntry';
import { LIBRARY_PAD, NOTE_GAP } from '@/lib/layout/libraryLayout';
import { formatAgo } from '@/lib/library/formatAgo';
import { QUICK_NOTES_LABEL } from '@/lib/library/subjects';
import { useLibrary, useLibraryState } from '../LibraryContext';
import { useLibraryLayout } from '../useSidebarLayout';

/** The topics of the Quick notes folder, as paper cards. */
export function QuickNotes() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { noteWidth } = useLibraryLayout();
  const { openChat, toggleNotesCollapsed } = useLibrary();
  const notes = useLibraryState((library) => library.quickNotes);
  const collapsed = useLibraryState((library) => library.notesCollapsed);
  if (notes.length === 0) return null;
  return (
    <View style={styles.section}>
      <View style={styles.header}>
        <Glyph name="edit-3" size={18} color={theme.NOTE_TITLE} />
        <Text role="heading" style={styles.title}>
          {QUICK_NOTES_LABEL()}
        </Text>
        <Pressable
          role="button"
          aria-label={t(collapsed ? 'library.expand_notes' : 'library.collapse_notes')}
          hitSlop={12}
          onPress={toggleNotesCollapsed}
        >
          <Glyph name={collapsed ? 'chevron-right' : 'chevron-down'} size={20} color={theme.TEXT_SECONDARY} />
        </Pressable>
      </View>
      {!collapsed && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={styles.strip}
          contentContainerStyle={styles.cards}
        >
          {notes.map((topic) => (
            <Pressable
              key={topic.id}
              role="button"
              aria-label={displayTopicTitle(topic.title)}
              onPress={() => openChat(topicEntryParams(topic))}
              style={[styles.card, { width: noteWidth }]}
            >
              <Text numberOfLines={1} style={styles.name}>
                {displayTopicTitle(topic.title)}
              </Text>
              <Text style={styles.time}>{formatAgo(topic.updated_at)}</Text>
            </Pressable>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    section: { marginBottom: 24 },
    header: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 12 },
    title: { flex: 1, fontSize: 17, fontWeight: '700', letterSpacing: -0.3, color: theme.TEXT_PRIMARY },
    strip: { marginHorizontal: -LIBRARY_PAD },
    cards: { gap: NOTE_GAP, paddingHorizontal: LIBRARY_PAD },
    card: {
      height: 96,
      justifyContent: 'center',
      gap: 6,
      paddingHorizontal: 18,
      borderRadius: 22,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: theme.NOTE_BORDER,
      backgroundColor: theme.NOTE_PAPER,
    },
    name: { fontSize: 14, fontWeight: '700', color: theme.NOTE_TITLE },
    time: { fontSize: 12, color: theme.NOTE_BODY },
  }),
);
