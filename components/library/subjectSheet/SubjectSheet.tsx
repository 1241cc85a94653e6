import { type Ref, useImperativeHandle, useState } from 'react';
import { NameDialog } from '@/components/controls/NameDialog';
import { t } from '@/i18n';
import { userMessage } from '@/lib/backend/errors';
import { showAlert } from '@/lib/controls/dialogs';
import { loadSelectedSubjects, saveSelectedSubjects } from '@/lib/library/subjectStore';
import {
  DEFAULT_SUBJECT_COLOR,
  makeCustomSubject,
  type Subject,
  withSubjectAdded,
  withSubjectEdited,
} from '@/lib/library/subjects';

export interface SubjectSheetHandle {
  open: () => void;
}

export interface SubjectSheetProps {
  ref?: Ref<SubjectSheetHandle>;
  mode?: 'create' | 'edit';
  /** The subject to edit; empty for a new one. */
  subjectId: string;
  /** Stands under the name in the preview. */
  subtitle: string;
  onSaved: (subject: Subject) => void;
  onOpenChange?: (open: boolean) => void;
}

/** Makes a subject, or names one anew. */
export function SubjectSheet({ ref, mode = 'edit', subjectId, onSaved, onOpenChange }: SubjectSheetProps) {
  const [visible, setVisible] = useState(false);
  const [name, setName] = useState('');
  const [pending, setPending] = useState(false);

  function show(open: boolean): void {
    setVisible(open);
    onOpenChange?.(open);
  }

  useImperativeHandle(ref, () => ({
    open: async () => {
      const edited = (await loadSelectedSubjects()).find(({ id }) => id === subjectId);
      if (mode === 'edit' && !edited) return;
      setName(mode === 'edit' ? (edited?.name ?? '') : '');
      show(true);
    },
  }));

  async function save(): Promise<void> {
    setPending(true);
    const added = makeCustomSubject(name.trim(), DEFAULT_SUBJECT_COLOR, 'folder');
    const id = mode === 'edit' ? subjectId : added.id;
    try {
      const records = await saveSelectedSubjects((stored) =>
        mode === 'edit'
          ? withSubjectEdited(stored, id, { name: name.trim() })
          : withSubjectAdded(stored, added),
      );
      const saved = records.find((record) => record.id === id);
      if (saved) onSaved(saved);
      show(false);
    } catch (error) {
      showAlert(t('library.save_failed'), userMessage(error));
    } finally {
      setPending(false);
    }
  }

  return (
    <NameDialog
      visible={visible}
      title={t(mode === 'edit' ? 'folder.edit' : 'library.new_folder')}
      value={name}
      onChange={setName}
      placeholder={t('folder.name_placeholder')}
      maxLength={40}
      capLine={null}
      canSave={name.trim() !== ''}
      pending={pending}
      onCancel={() => show(false)}
      onSave={() => void save()}
    />
  );
}
