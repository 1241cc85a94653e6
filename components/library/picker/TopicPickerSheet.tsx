import { useState } from 'react';
import { Pressable, StyleSheet, Text, TextInput, useWindowDimensions, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { SearchClear } from '@/components/controls/SearchClear';
import { BottomSheet } from '@/components/layout/BottomSheet';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { Topic } from '@/lib/backend/topics';
import { QUICK_NOTES_ID, QUICK_NOTES_LABEL } from '@/lib/library/subjects/subjects';
import { pickerSections } from '@/lib/recording/study/topicPicker';
import { TopicChoices } from './TopicChoices';
import { useTopicsToPick } from './useTopicsToPick';

/** The part of the window's height that the sheet may take. */
const TALLEST = 0.82;

interface TopicPickerSheetProps {
  visible: boolean;
  /** The student wants the sheet gone. The owner closes it by changing `visible`. */
  onClose: () => void;
  /** The sheet stays open until its owner closes it. */
  onPick: (topic: Topic) => void;
}

/** Asks which topic something is to be added to. */
export function TopicPickerSheet({ visible, onClose, onPick }: TopicPickerSheetProps) {
  useLanguageUpdates();
  const { theme } = useTheme();
  const { height } = useWindowDimensions();
  const [query, setQuery] = useState('');
  const { topics, subjects, error, retry } = useTopicsToPick(visible);
  const quickNotes = { id: QUICK_NOTES_ID, name: QUICK_NOTES_LABEL(), color: theme.ACCENT };

  function close() {
    setQuery('');
    onClose();
  }

  return (
    <BottomSheet
      open={visible}
      onClose={close}
      label={t('picker.title')}
      scrimLabel={t('picker.close')}
      header={<PickerHead onClose={close} />}
      style={{ maxHeight: height * TALLEST }}
    >
      <PickerSearch query={query} onChange={setQuery} />
      <TopicChoices
        sections={topics && pickerSections([quickNotes, ...subjects], topics, query)}
        error={error}
        onRetry={retry}
        searching={query.trim() !== ''}
        onPick={(topic) => {
          setQuery('');
          onPick(topic);
        }}
      />
    </BottomSheet>
  );
}

function PickerHead({ onClose }: { onClose: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.head}>
      <Text role="heading" numberOfLines={1} style={styles.title}>
        {t('picker.title')}
      </Text>
      <Pressable
        role="button"
        aria-label={t('common.close')}
        hitSlop={8}
        onPress={onClose}
        style={({ pressed }) => [styles.close, pressed && styles.pressed]}
      >
        <Glyph name="x" size={18} color={theme.TEXT_PRIMARY_ALT} />
      </Pressable>
    </View>
  );
}

function PickerSearch({ query, onChange }: { query: string; onChange: (query: string) => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.search}>
      <Glyph name="search" size={18} color={theme.SEARCH_PLACEHOLDER} />
      <TextInput
        value={query}
        onChangeText={onChange}
        placeholder={t('picker.search')}
        placeholderTextColor={theme.SEARCH_PLACEHOLDER}
        aria-label={t('picker.search')}
        autoCorrect={false}
        returnKeyType="search"
        style={styles.input}
      />
      <SearchClear value={query} onClear={() => onChange('')} color={theme.SEARCH_PLACEHOLDER} />
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    head: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20, paddingBottom: 12 },
    title: {
      flex: 1,
      fontSize: 21,
      fontWeight: '700',
      letterSpacing: -0.4,
      color: theme.TEXT_PRIMARY_ALT,
    },
    close: {
      width: 34,
      height: 34,
      borderRadius: 17,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.CANCEL_FILL,
    },
    pressed: { opacity: 0.6 },
    search: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 20,
      marginBottom: 8,
      paddingHorizontal: 14,
      borderRadius: 22,
      backgroundColor: theme.FIELD_TINT,
    },
    input: {
      flex: 1,
      minWidth: 0,
      height: 42,
      padding: 0,
      fontSize: 16,
      color: theme.TEXT_PRIMARY,
      // The caret shows the focus; browsers would draw a frame of their own inside the field.
      outlineWidth: 0,
      outlineStyle: 'solid',
    },
  }),
);
