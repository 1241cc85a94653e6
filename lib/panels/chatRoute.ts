import { t } from '@/i18n';
import { LIBRARY_DESTINATION } from './panelActions';

/** The lesson from whose study page the chat was opened. */
export function parseFromRecording(value: unknown): number | null {
  if (typeof value !== 'string' || !/^[1-9]\d*$/.test(value)) return null;
  const id = Number(value);
  return Number.isSafeInteger(id) ? id : null;
}

/** Where the chat's back control leads. */
export const backPill = (recordingId: number | null) =>
  recordingId === null
    ? {
        label: t('panel.library'),
        a11y: t('chat.back_library_a11y'),
        destination: LIBRARY_DESTINATION,
      }
    : {
        label: t('panel.recording'),
        a11y: t('chat.back_recording_a11y'),
        destination: { pathname: '/study', params: { recordingId: String(recordingId) } } as const,
      };

/** An empty chat stays open when the sidebar opens the subject that it is in. */
export const sameSubjectStays = (
  chosenId: string,
  currentId: string | null | undefined,
  chatIsEmpty: boolean,
): boolean => Boolean(currentId) && chosenId === currentId && chatIsEmpty;

export const holdsMessage = (rows: readonly { role: string }[]): boolean =>
  rows.some(({ role }) => role === 'user' || role === 'assistant');
