import { type PlayerStatus, SILENT } from './types';

/** What a player last said about itself, and who wants to know. */
export function createPlayerStatus() {
  const listeners = new Set<(status: PlayerStatus) => void>();
  let current = SILENT;
  const set = (next: PlayerStatus) => {
    current = next;
    for (const listener of [...listeners]) listener(next);
  };
  return {
    get: () => current,
    set,
    reset() {
      if (current !== SILENT) set(SILENT);
    },
    watch(listener: (status: PlayerStatus) => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
