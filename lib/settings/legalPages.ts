import { getActiveLanguage, type Language } from '@/i18n';
import { statusBarSync } from '@/lib/start/statusBarSync';
import { links } from '@/platform/links';
import { settings } from '@/platform/settings';

export const privacyUrl = (language: Language = getActiveLanguage()): string =>
  language === 'it' ? settings.privacyIt : settings.privacyEn;

export const termsUrl = (language: Language = getActiveLanguage()): string =>
  language === 'it' ? settings.termsIt : settings.termsEn;

/** Shows a page of the app's site over the app. Never fails: there is nothing else to offer when it can't be opened. */
export const openDocument = (address: string): Promise<void> =>
  statusBarSync.afterSystemUI('browser', () => links.openInApp(address)).catch(() => {});
