import { type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NameDialog } from '@/components/controls/NameDialog';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { userMessage } from '@/lib/backend/errors';
import { type Topic, updateTopic } from '@/lib/backend/topics';
import { showAlert } from '@/lib/controls/dialogs';
import { folderOptions, TOPIC_TITLE_MAX, topicEdit } from '@/lib/library/topicMenu';
import { FolderPicker } from '../FolderPicker';
import { useLibrary, useLibraryState } from '../LibraryContext';

export interface EditNoteHandle {
  open: (topic: Topic) => void;
}

interface NoteDraft {
  topicId: Topic['id'];
  title: string;
  subjectId: string;
  pickingFolder: boolean;
}

/** Renames a note, or files it in a subject. */
export function EditNoteDialog({ ref }: { ref: Ref<EditNoteHandle> }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { isMounted, reloadQuickNotes, refreshCounts } = useLibrary();
  const subjects = useLibraryState((library) => library.subjects);
  const [draft, setDraft] = useState<NoteDraft | null>(null);
  const [saving, setSaving] = useState(false);
  const edit = draft && topicEdit(draft.title, draft.subjectId);
  const change = (changed: Partial<NoteDraft>) => setDraft((held) => held && { ...held, ...changed });

  useImperativeHandle(
    ref,
    () => ({
      open: ({ id, title, subject_id }) =>
        setDraft({ topicId: id, title, subjectId: subject_id, pickingFolder: false }),
    }),
    [],
  );

  async function save() {
    if (!draft || !edit) return;
    setSaving(true);
    try {
      await updateTopic(draft.topicId, edit);
      setDraft(null);
      void reloadQuickNotes();
      void refreshCounts();
    } catch (error) {
      if (isMounted()) showAlert(t('library.save_failed'), userMessage(error));
    }
    setSaving(false);
  }

  return (
    <NameDialog
      visible={draft !== null}
      title={t('library.edit_note')}
      subtitle={t('library.edit_note_sub')}
      value={draft?.title ?? ''}
      onChange={(title) => change({ title })}
      placeholder={t('library.name_placeholder')}
      maxLength={TOPIC_TITLE_MAX}
      focusOnOpen={false}
      canSave={edit !== null}
      pending={saving}
      onCancel={() => setDraft(null)}
      onSave={save}
    >
      {draft && (
        <View style={styles.folder}>
          <Text style={styles.label}>{t('library.folder')}</Text>
          <FolderPicker
            options={folderOptions(subjects, theme.ACCENT)}
            value={draft.subjectId}
            onChange={(subjectId) => change({ subjectId })}
            open={draft.pickingFolder}
            onOpenChange={(pickingFolder) => change({ pickingFolder })}
          />
        </View>
      )}
    </NameDialog>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    /** Its list of folders lies over the buttons below. */
    folder: { zIndex: 1, gap: 8 },
    label: {
      fontSize: 12,
      fontWeight: '600',
      letterSpacing: 0.5,
      textTransform: 'uppercase',
      color: theme.SECTION_LABEL,
    },
  }),
);
