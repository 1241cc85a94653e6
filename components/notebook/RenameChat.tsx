import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { NameDialog } from '@/components/controls/NameDialog';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { Conversation } from '@/lib/backend/threads';
import { renameChat } from '@/lib/notebook/notebookChanges';
import type { TopicNotebook } from '@/lib/notebook/topicNotebook';

const LONGEST_TITLE = 200;

/** Null while no chat is being renamed. */
export type Renaming = { chat: Conversation } | null;

interface RenameChatProps {
  notebook: TopicNotebook;
  renaming: Renaming;
  /** Given the renaming that has ended: another one may have begun meanwhile. */
  onEnd: (renaming: Renaming) => void;
}

export function RenameChat({ notebook, renaming, onEnd }: RenameChatProps) {
  const { theme } = useTheme();
  const [seen, setSeen] = useState<Renaming>(null);
  const [title, setTitle] = useState('');
  const [saving, setSaving] = useState<Renaming>(null);
  const [failure, setFailure] = useState<{ of: Renaming; words: string } | null>(null);
  if (renaming !== seen) {
    setSeen(renaming);
    if (renaming) setTitle(renaming.chat.title ?? '');
  }

  async function save(): Promise<void> {
    if (!renaming) return;
    setSaving(renaming);
    setFailure(null);
    const words = await renameChat(notebook, renaming.chat, title.trim());
    setSaving((present) => (present === renaming ? null : present));
    if (words === null) onEnd(renaming);
    else setFailure({ of: renaming, words });
  }

  return (
    <NameDialog
      visible={renaming !== null}
      title={t('hub.rename_chat')}
      value={title}
      onChange={setTitle}
      placeholder={t('hub.rename_placeholder')}
      maxLength={LONGEST_TITLE}
      canSave={title.trim() !== ''}
      pending={saving !== null && saving === renaming}
      closesWhilePending
      scrimLabel={t('hub.dismiss_rename')}
      onCancel={() => onEnd(renaming)}
      onSave={() => void save()}
    >
      {failure && failure.of === renaming && (
        <Text
          role="alert"
          accessibilityLiveRegion="assertive"
          style={[styles.failure, { color: theme.CHAT_ERROR_TEXT }]}
        >
          {failure.words}
        </Text>
      )}
    </NameDialog>
  );
}

const styles = StyleSheet.create({ failure: { fontSize: 14, lineHeight: 19 } });
