import { useLanguageUpdates, usePhoneLanguage } from '@/components/start/LanguageProvider';
import { usePhoneScheme } from '@/components/theme/ThemeProvider';

/** For the account screens: the phone's own colours and language, whatever the last student chose. */
export function usePhoneLook(): void {
  usePhoneScheme();
  usePhoneLanguage();
  useLanguageUpdates();
}
