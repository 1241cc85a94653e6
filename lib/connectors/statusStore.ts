import { noteAccount, onAccountChange } from '../account/activeAccount';
import { createStore, type Store } from '../controls/store';

/** What the backend says of an online service: null until it has been asked. */
export interface StatusStore<Status> extends Pick<Store<Status | null>, 'get' | 'subscribe'> {
  /** Asks the backend. A status that can't be had leaves the one that was known. */
  refresh(): Promise<Status | null>;
  set(status: Status | null): void;
  forget(): void;
}

export function createStatusStore<Status>(ask: () => Promise<Status | null>): StatusStore<Status> {
  const held = createStore<Status | null>(null);
  const hold = (status: Status | null) => {
    if (JSON.stringify(status) !== JSON.stringify(held.get())) held.set(() => status);
  };
  const forget = () => hold(null);
  onAccountChange(forget);
  return {
    subscribe: held.subscribe,
    get: held.get,
    async refresh() {
      const sameAccount = noteAccount();
      try {
        const status = await ask();
        if (sameAccount()) hold(status);
      } catch {
        // What was known is still the best guess.
      }
      return held.get();
    },
    set: hold,
    forget,
  };
}
