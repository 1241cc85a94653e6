import { getLocales } from 'expo-localization';

/** The phone's languages as tags ("it-IT"), the preferred one first. */
export const preferredLanguages = (): string[] => getLocales().map((locale) => locale.languageTag);

/** The two-letter code of the region set on the phone, or null. */
export const region = (): string | null => getLocales()[0]?.regionCode ?? null;
