import { storage } from '@/platform/storage';
import { createPreference, removeKeys } from './preference';

// Easy reading draws study text in a typeface, a spacing and on a ground that help with dyslexia.

/** In the order in which the accessibility screen offers them. */
export const EASY_FONTS = ['system', 'atkinson', 'lexend', 'opendyslexic'] as const;
export const EASY_SPACINGS = ['normal', 'wide', 'wider'] as const;
export const EASY_BACKGROUNDS = ['white', 'cream', 'grey'] as const;

export type EasyFont = (typeof EASY_FONTS)[number];
export type EasySpacing = (typeof EASY_SPACINGS)[number];
/** "white" keeps the app's own colours, in the dark scheme as well. */
export type EasyBackground = (typeof EASY_BACKGROUNDS)[number];

export interface EasyReadingPrefs {
  /** The other fields take effect only while this is true, and keep their values while it is not. */
  on: boolean;
  font: EasyFont;
  spacing: EasySpacing;
  background: EasyBackground;
  /** Mark the word that is being read aloud. */
  highlight: boolean;
}

export const DEFAULT_EASY_READING: EasyReadingPrefs = {
  on: false,
  font: 'atkinson',
  spacing: 'wide',
  background: 'cream',
  highlight: true,
};

export const EASY_READING_STORAGE_KEY = 'quolo:easy_reading';

function storedFields(stored: string | null | undefined): Readonly<Record<string, unknown>> {
  try {
    const fields: unknown = JSON.parse(stored ?? '');
    return typeof fields === 'object' && fields !== null ? (fields as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

/** Reads what was stored field by field: a damaged one has its default, the others stay. */
export function parseEasyReading(stored: string | null | undefined): EasyReadingPrefs {
  const fields = storedFields(stored);
  const { font, spacing, background } = DEFAULT_EASY_READING;
  return {
    on: fields.on === true,
    font: EASY_FONTS.find((known) => known === fields.font) ?? font,
    spacing: EASY_SPACINGS.find((known) => known === fields.spacing) ?? spacing,
    background: EASY_BACKGROUNDS.find((known) => known === fields.background) ?? background,
    highlight: fields.highlight !== false,
  };
}

const { get, subscribe, load, choose, reset } = createPreference(
  DEFAULT_EASY_READING,
  async () => parseEasyReading(await storage.getItem(EASY_READING_STORAGE_KEY)),
  { reads: 'again' },
);

export const easyReadingStore = {
  get,
  subscribe,
  load,
  set(patch: Partial<EasyReadingPrefs>): void {
    const prefs = { ...get(), ...patch };
    choose(prefs, () => storage.setItem(EASY_READING_STORAGE_KEY, JSON.stringify(prefs)));
  },
};

export async function forgetEasyReading(): Promise<void> {
  reset();
  await removeKeys([EASY_READING_STORAGE_KEY]);
}
