import { noteAccount } from '@/lib/account/activeAccount';
import type { SavedMessage } from '../drafts/savedMessage';

/** Keeps a message for the next run of the app with its thread, until the function that this returns is called. */
export type KeepUnsent = (message: SavedMessage, thread: number | null) => () => void;

/** The stored copy of a message that is on its way. */
export interface StoredCopy {
  message: SavedMessage;
  /** It goes along into the message's thread, where its answer will be found. */
  moveTo(thread: number | null): void;
  /** The message is sent once more after a refusal: from now on it may arrive. */
  renew(): void;
  drop(): void;
  /** Gives the message to whoever keeps it from now on. */
  take(): SavedMessage;
}

export function storedCopy(keepUnsent: KeepUnsent, message: SavedMessage, thread: number | null): StoredCopy {
  const sameAccount = noteAccount();
  let place = thread;
  let letGo: (() => void) | null = keepUnsent(message, thread);
  const drop = () => {
    letGo?.();
    letGo = null;
  };
  function renew(): void {
    if (!letGo || !sameAccount()) return;
    letGo();
    letGo = keepUnsent(message, place);
  }
  return {
    message,
    moveTo(id) {
      if (id === place) return;
      place = id;
      renew();
    },
    renew,
    drop,
    take() {
      drop();
      return message;
    },
  };
}
