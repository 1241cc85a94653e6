import { settings } from '@/platform/settings';

export const FEEDBACK_ADDRESS = settings.supportEmail;
export const FEEDBACK_SUBJECT = 'Quolo feedback';
export const FEEDBACK_URL = `mailto:${FEEDBACK_ADDRESS}?subject=${encodeURIComponent(FEEDBACK_SUBJECT)}`;
