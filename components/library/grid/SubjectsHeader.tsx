import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { useLibrary, useLibraryState } from '../LibraryContext';
import { HEADER_BUTTON, HEADER_ICON } from './headerButton';
import { SortButton } from './SortButton';

export function SubjectsHeader() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { openSubjectSheet, reportSectionTitleWidth } = useLibrary();
  const count = useLibraryState((library) => (library.libraryReady ? library.subjects.length : 0));
  const titleWidth = useLibraryState(({ sectionTitleWidths: { notes, subjects } }) =>
    Math.max(notes, subjects),
  );
  return (
    <View style={styles.header}>
      <Glyph name="folder" size={18} color={theme.TEXT_PRIMARY} />
      <View style={[styles.titlePlace, { minWidth: titleWidth }]}>
        <Text
          role="heading"
          numberOfLines={1}
          style={styles.title}
          onLayout={({ nativeEvent }) => reportSectionTitleWidth('subjects', nativeEvent.layout.width)}
        >
          {t('library.your_subjects')}
        </Text>
      </View>
      <Text style={styles.count}>{count > 0 ? `· ${count}` : ''}</Text>
      <Pressable
        role="button"
        aria-label={t('library.new_subject')}
        onPress={openSubjectSheet}
        style={({ pressed }) => [HEADER_BUTTON, pressed && styles.pressed]}
      >
        <Glyph name="plus" size={HEADER_ICON} color={theme.TEXT_PRIMARY} />
      </Pressable>
      <SortButton />
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    header: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 12 },
    titlePlace: { alignItems: 'flex-start' },
    title: { fontSize: 17, fontWeight: '700', letterSpacing: -0.3, color: theme.TEXT_PRIMARY },
    count: { flex: 1, fontSize: 15, color: theme.TEXT_SECONDARY },
    pressed: { opacity: 0.5 },
  }),
);
