import { noteAccount, onAccountChange } from '../account/activeAccount';
import { getGoogleStatus } from '../backend/google';
import { createStore } from '../controls/store';
import type { GoogleStatus } from './googleReplies';

const held = createStore<GoogleStatus | null>(null);

function hold(status: GoogleStatus | null): void {
  if (JSON.stringify(status) !== JSON.stringify(held.get())) held.set(status);
}

/** What the account may use of Google's services, as far as the app has asked; null until then. */
export const googleStore = {
  subscribe: held.subscribe,
  get: held.get,
  /** Asks the backend. A status that can't be had leaves the one that was known. */
  async refresh(): Promise<GoogleStatus | null> {
    const sameAccount = noteAccount();
    try {
      const status = await getGoogleStatus();
      if (sameAccount()) hold(status);
    } catch {
      // What was known is still the best guess.
    }
    return held.get();
  },
  set(status: GoogleStatus | null): void {
    if (status) hold(status);
  },
  forget: (): void => hold(null),
};

onAccountChange(googleStore.forget);
