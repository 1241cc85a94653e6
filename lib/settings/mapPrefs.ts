import { storage } from '@/platform/storage';
import { createPreference } from './preference';

/** What the student's concept maps look like, on this phone. */
export interface MapPrefs {
  ground: 'dots' | 'plain';
  /** The hint of the first visit is no longer needed. */
  hintSeen: boolean;
  /** The kind of map that the next request asks for. */
  style: 'concept' | 'mind';
}

export const MAP_PREFS_DEFAULT: MapPrefs = { ground: 'dots', hintSeen: false, style: 'concept' };

export const MAP_GROUND_STORAGE_KEY = 'quolo:map_ground';
export const MAP_HINT_STORAGE_KEY = 'quolo:map_hint_seen';
export const MAP_STYLE_STORAGE_KEY = 'quolo:map_style';
export const MAP_PREFS_STORAGE_KEYS = [
  MAP_GROUND_STORAGE_KEY,
  MAP_HINT_STORAGE_KEY,
  MAP_STYLE_STORAGE_KEY,
] as const;

export const readGround = (stored: string | null | undefined): MapPrefs['ground'] =>
  stored === 'plain' ? 'plain' : 'dots';

export function createMapPrefs(device: {
  get: (key: string) => Promise<string | null>;
  set: (key: string, text: string) => Promise<void>;
  remove: (key: string) => Promise<void>;
}) {
  async function readStored(): Promise<MapPrefs> {
    const [ground, hint, style] = await Promise.all(MAP_PREFS_STORAGE_KEYS.map(device.get));
    return {
      ground: readGround(ground),
      hintSeen: hint === '1',
      style: style === 'mind' ? 'mind' : 'concept',
    };
  }
  const { get, subscribe, load, choose, reset } = createPreference(MAP_PREFS_DEFAULT, readStored, {
    lateRead: 'wins',
    reads: 'again',
  });
  return {
    get,
    subscribe,
    load,
    setGround: (ground: MapPrefs['ground']): void =>
      choose({ ...get(), ground }, () => device.set(MAP_GROUND_STORAGE_KEY, ground)),
    setStyle: (style: MapPrefs['style']): void =>
      choose({ ...get(), style }, () => device.set(MAP_STYLE_STORAGE_KEY, style)),
    retireHint(): void {
      if (!get().hintSeen) {
        choose({ ...get(), hintSeen: true }, () => device.set(MAP_HINT_STORAGE_KEY, '1'));
      }
    },
    async forget(): Promise<void> {
      reset();
      for (const key of MAP_PREFS_STORAGE_KEYS) await device.remove(key);
    },
  };
}

export const mapPrefs = createMapPrefs({
  get: (key) => storage.getItem(key),
  set: (key, text) => storage.setItem(key, text),
  remove: (key) => storage.removeItem(key),
});

export const forgetMapPrefs = (): Promise<void> => mapPrefs.forget();
