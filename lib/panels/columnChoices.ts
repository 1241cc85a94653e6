import { createPreference, type Preference, removeKeys } from '@/lib/settings/preference';
import { storage } from '@/platform/storage';

export const SPLIT_PANEL_STORAGE_KEY = 'quolo_chat_split_panel';
export const CHAT_SIDEBAR_STORAGE_KEY = 'quolo_chat_sidebar';
export const CHAT_LAYOUT_STORAGE_KEYS = [SPLIT_PANEL_STORAGE_KEY, CHAT_SIDEBAR_STORAGE_KEY] as const;

export const readSplitChoice = (stored: string | null | undefined): boolean => stored !== 'hidden';
export const storedSplitChoice = (shown: boolean): string => (shown ? 'shown' : 'hidden');

/** Whether a column of the wide chat shows. It does until the student hides it. */
export interface SplitChoice extends Pick<Preference<boolean>, 'get' | 'subscribe' | 'load' | 'reset'> {
  toggle(): void;
  choose(shown: boolean): void;
}

export function createSplitChoice(stored: {
  read: () => Promise<string | null>;
  write: (text: string) => Promise<void>;
}): SplitChoice {
  const preference = createPreference(true, async () => readSplitChoice(await stored.read()), {
    sameChoice: 'ignored',
  });
  const { get, subscribe, load, reset } = preference;
  const choose = (shown: boolean): void =>
    preference.choose(shown, () => stored.write(storedSplitChoice(shown)));
  return { get, subscribe, load, reset, choose, toggle: () => choose(!get()) };
}

const choiceAt = (key: string): SplitChoice =>
  createSplitChoice({ read: () => storage.getItem(key), write: (text) => storage.setItem(key, text) });

/** The docked column of topics. */
export const splitChoice = choiceAt(SPLIT_PANEL_STORAGE_KEY);
/** The library's column. */
export const sidebarChoice = choiceAt(CHAT_SIDEBAR_STORAGE_KEY);

export async function forgetChatLayout(): Promise<void> {
  splitChoice.reset();
  sidebarChoice.reset();
  await removeKeys(CHAT_LAYOUT_STORAGE_KEYS);
}
