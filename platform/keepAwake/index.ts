import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the screen from going dark until every tag that asked for it has let go. */
export const keepAwake = {
  on: (tag: string): Promise<void> => activateKeepAwakeAsync(tag),
  off: (tag: string): Promise<void> => deactivateKeepAwake(tag),
};
