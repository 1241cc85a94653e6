import { type ReactNode, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';
import { FolderPicker } from '@/components/library/FolderPicker';
import { TopicPickerSheet } from '@/components/library/picker/TopicPickerSheet';
import { useEasyReading } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { relativeTime } from '@/i18n/dates';
import type { Topic } from '@/lib/backend/topics';
import { displayTopicTitle } from '@/lib/chat/entry/topicEntry';
import { hasMoreTopics } from '@/lib/documents/share/shareSheetRules';
import { RadioRow } from './RadioRow';
import { useShareStyles } from './shareStyles';
import type { ShareChoice } from './useShareChoice';

interface ShareTargetProps {
  target: ShareChoice['target'];
  /** What follows in the sheet. */
  children: ReactNode;
}

/** Where the share goes: a subject, and a new chat or one of its topics. */
export function ShareTarget({ target, children }: ShareTargetProps) {
  const styles = useShareStyles();
  const { theme } = useTheme();
  const { text, palette } = useEasyReading();
  const [foldersOpen, setFoldersOpen] = useState(false);
  const [picking, setPicking] = useState(false);
  const { options, topics, subjectId, subject, topic, shownTopics, chooseSubject, chooseTopic } = target;
  const folderOf = ({ subject_id }: Topic) => options?.find(({ value }) => value === subject_id);
  const look = palette && {
    ink: palette.ink,
    inkSoft: palette.inkSoft,
    field: palette.surface,
    menu: palette.surface,
    line: palette.surfaceLine,
  };

  const topicLine = (shown: Topic): string =>
    [
      folderOf(shown)?.label,
      relativeTime(shown.updated_at),
      t('share.resources', { count: shown.resource_count ?? 0 }),
    ]
      .filter(Boolean)
      .join(' · ');

  return (
    <>
      <Text style={[styles.label, text(12, '600')]}>{t('share.subject')}</Text>
      {options && subjectId !== null ? (
        <View style={styles.above}>
          <FolderPicker
            options={options}
            value={subjectId}
            onChange={chooseSubject}
            open={foldersOpen}
            onOpenChange={setFoldersOpen}
            look={look ?? undefined}
            font={text(16)}
          />
        </View>
      ) : (
        <Spinner color={theme.ACCENT} />
      )}
      <View style={styles.underSubject}>
        <Text style={[styles.label, text(12, '600')]}>{t('share.chat')}</Text>
        <View role="radiogroup" aria-label={t('share.chat')} style={styles.chats}>
          <RadioRow
            on={topic === null}
            title={t('share.new_chat')}
            sub={subject ? t('share.new_chat_sub', { subject: subject.label }) : ''}
            icon="plus"
            onPress={() => chooseTopic(null)}
          />
          {shownTopics.map((shown) => (
            <RadioRow
              key={shown.id}
              on={topic?.id === shown.id}
              title={displayTopicTitle(shown.title)}
              sub={topicLine(shown)}
              dot={folderOf(shown)?.fill}
              divided
              onPress={() => chooseTopic(shown)}
            />
          ))}
          {hasMoreTopics(topics, subjectId) && (
            <Pressable
              role="button"
              aria-label={t('share.show_all')}
              onPress={() => setPicking(true)}
              style={({ pressed }) => [styles.chat, styles.divided, pressed && styles.pressed]}
            >
              <Text style={[styles.words, text(15), { flex: 1 }]}>{t('share.show_all')}</Text>
              <Glyph name="chevron-right" size={18} color={theme.TEXT_SECONDARY} />
            </Pressable>
          )}
        </View>
        {children}
      </View>
      <TopicPickerSheet
        visible={picking}
        onClose={() => setPicking(false)}
        onPick={(chosen) => {
          setPicking(false);
          chooseTopic(chosen);
        }}
      />
    </>
  );
}
