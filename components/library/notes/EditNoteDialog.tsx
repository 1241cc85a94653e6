import type { Ref } from 'react';
import { t } from '@/i18n';
import { updateTopic } from '@/lib/backend/topics';
import { EditTopicDialog, type EditTopicHandle } from '../EditTopicDialog';
import { useLibraryState } from '../LibraryContext';

/** Renames a note, or files it in a subject. */
export function EditNoteDialog({ ref }: { ref: Ref<EditTopicHandle> }) {
  const subjects = useLibraryState((library) => library.subjects);
  return (
    <EditTopicDialog
      ref={ref}
      title={t('library.edit_note')}
      subjects={subjects}
      focusOnOpen={false}
      onSave={updateTopic}
    />
  );
}
