import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { ApiError, isUnreachable } from '@/lib/backend/errors';
import { type ReportReason, reportAnswer } from '@/lib/backend/threads';
import { showAlert } from '@/lib/controls/dialogs';
import { type AnsweringChat, answerId } from './answerIds';
import { isConversationGone } from './thread/thread';

export const REPORT_REASONS: readonly ReportReason[] = ['offensive', 'harmful', 'sexual', 'wrong', 'other'];
export const REPORT_NOTE_MAX = 500;

export const reasonLabel = (reason: ReportReason): string => t(`report.reason.${reason}`);

export const canSendReport = (reason: ReportReason | null, sending: boolean): boolean =>
  reason !== null && !sending;

export const reportNote = (note: string): string | null => note.trim().slice(0, REPORT_NOTE_MAX) || null;

export function reportFailure(error: unknown, unreachable: boolean): string {
  if (unreachable) return t('api.unreachable');
  return t(isConversationGone(error) ? 'report.failed_gone' : 'report.failed');
}

/** Reports the answer of a row and says how that went. Rejects after a failure, so that the form stays open. */
export async function sendReport(
  chat: AnsweringChat,
  rowId: string,
  reason: ReportReason,
  note: string,
): Promise<void> {
  const sameAccount = noteAccount();
  try {
    const id = await answerId(chat, rowId);
    if (id === null) throw new ApiError(404, t('report.failed_gone'));
    await reportAnswer(id, reason, reportNote(note));
  } catch (error) {
    if (sameAccount()) showAlert(t('report.title'), reportFailure(error, isUnreachable(error)));
    throw error;
  }
  showAlert(t('report.sent_title'), t('report.sent_body'));
}
