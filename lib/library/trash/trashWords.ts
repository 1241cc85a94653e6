import { type CatalogueKey, t } from '@/i18n';
import type { TrashItem } from '@/lib/backend/trash';
import type { TrashAction } from './trashBatch';
import type { RestoreDestination, TrashRow } from './trashRows';

export const headerWords = (
  selecting: boolean,
  retentionDays: number,
): { button: string; subtitle: string } =>
  selecting
    ? { button: t('trash.done'), subtitle: t('trash.select_hint') }
    : { button: t('trash.select'), subtitle: t('trash.subtitle', { days: retentionDays }) };

export const barLabels = (count: number): { restore: string; remove: string } =>
  count > 0
    ? { restore: t('trash.restore_n', { count }), remove: t('trash.delete_n', { count }) }
    : { restore: t('trash.restore_all'), remove: t('trash.delete_all') };

export function deleteQuestion(
  count: number,
  withRecording = false,
): { title: string; message: string; confirm: string; cancel: string } {
  const paragraphs = [t('trash.cant_undo')];
  if (withRecording) paragraphs.push(t('trash.recording_transcripts'));
  return {
    title: t('trash.delete_question', { count }),
    message: paragraphs.join('\n\n'),
    confirm: t('common.delete'),
    cancel: t('common.cancel'),
  };
}

/** Null where there is no place that could be named. */
function restoredTo(destination: RestoreDestination): string | null {
  switch (destination.kind) {
    case 'subject':
      return t('trash.restored_to', { place: destination.name });
    case 'recordings':
      return t('trash.restored_to', { place: t('trash.place_recordings') });
    case 'quick_note':
      return t('trash.restored_quick_note');
    case 'in_place':
      return null;
  }
}

/** Names the place when everything went to the same one. Null when nothing was restored. */
export function restoredToast(done: readonly TrashRow[]): string | null {
  if (done.length === 0) return null;
  const [text, ...others] = new Set(done.map(({ destination }) => restoredTo(destination)));
  return text && others.length === 0 ? text : t('trash.restored_many', { count: done.length });
}

const FAILURE_TITLES: Readonly<Record<TrashAction, Readonly<Record<TrashItem['kind'], CatalogueKey>>>> = {
  restore: { topic: 'trash.restore_topic_failed', recording: 'trash.restore_recording_failed' },
  delete: { topic: 'trash.delete_topic_failed', recording: 'trash.delete_recording_failed' },
};

export const failureTitle = (action: TrashAction, { kind }: TrashItem): string =>
  t(FAILURE_TITLES[action][kind]);
