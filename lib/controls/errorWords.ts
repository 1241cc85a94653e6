import { t } from '@/i18n';

/** What an error says itself: for a log, or for whoever looks for something in it. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** What to tell the student of a failed step. */
export const toMessage = (error: unknown): string =>
  error instanceof Error && error.message.trim() !== '' ? error.message : t('common.please_try_again');
