import { defaultIconKeyForSubject } from './subjectIcons';
import { DEFAULT_SUBJECT_COLOR, type Subject } from './subjects';

/** What the student is about to save as a subject. */
export interface SubjectDraft {
  name: string;
  color: string;
  icon: string;
}

export const draftOf = ({
  id,
  name,
  color,
  icon,
}: Pick<Subject, 'id' | 'name' | 'color' | 'icon'>): SubjectDraft => ({
  name,
  color,
  icon: icon ?? defaultIconKeyForSubject(id),
});

export const newDraft = (): SubjectDraft => draftOf({ id: '', name: '', color: DEFAULT_SUBJECT_COLOR });
