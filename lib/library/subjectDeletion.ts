import { t } from '@/i18n';
import { noteAccount } from '../account/activeAccount';
import { SignedOutError } from '../backend/errors';
import { saveSelectedSubjects } from './subjectStore';
import { QUICK_NOTES_ID, withSubjectDeleted } from './subjects';

/** A library needs at least one subject. */
export const canDeleteSubject = (count: number): boolean => count > 1;

export function deleteSubjectPrompt(name: string, topicCount: number): { title: string; body: string } {
  return {
    title: t('subjects.delete_title', { name }),
    body: topicCount > 0 ? t('subjects.delete_body', { count: topicCount }) : t('subjects.delete_body_none'),
  };
}

export interface SubjectDeletion {
  /** Moves the subject's topics to Recently deleted. */
  trashTopics: (id: string) => Promise<unknown>;
  /** Tells the account; nobody waits for it. */
  sync: () => Promise<unknown>;
  now?: () => number;
}

/** Deletes a subject once its topics are in Recently deleted; when they can't be moved, the subject stays. */
export async function deleteSubject(
  id: string,
  { trashTopics, sync, now = Date.now }: SubjectDeletion,
): Promise<void> {
  if (id === QUICK_NOTES_ID) throw new Error("Quick Notes can't be deleted.");
  const sameAccount = noteAccount();
  await trashTopics(id);
  // Presets have the same id for everybody: the next student's "physics" is not the one to delete.
  if (!sameAccount()) throw new SignedOutError();
  await saveSelectedSubjects((records) => withSubjectDeleted(records, id, now()));
  sync().catch(() => {}); // the next sync sends the list again
}
