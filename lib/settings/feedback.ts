import { t } from '@/i18n';
import { showAlert } from '@/lib/controls/dialogs';
import { links } from '@/platform/links';
import { settings } from '@/platform/settings';

export const FEEDBACK_ADDRESS = settings.supportEmail;
export const FEEDBACK_SUBJECT = 'Quolo feedback';
export const FEEDBACK_URL = `mailto:${FEEDBACK_ADDRESS}?subject=${encodeURIComponent(FEEDBACK_SUBJECT)}`;

/** Opens a mail to us, or says where to write when the phone has no mail app. */
export async function writeFeedback(): Promise<void> {
  try {
    await links.open(FEEDBACK_URL);
  } catch {
    const body = t('settings.feedback_no_mail_body', { address: FEEDBACK_ADDRESS });
    showAlert(t('settings.feedback_no_mail_title'), body);
  }
}
