import { noteAccount } from '@/lib/account/activeAccount';
import { createQueue } from '@/lib/controls/queue';

interface SwitchPorts {
  /** Takes the ids of all that is on. */
  send: (ids: readonly string[]) => Promise<unknown>;
  tell: (failure: unknown) => void;
  /** Shows what the service may really read. */
  reread: () => Promise<void>;
}

/** Also for the taps of an earlier visit, whose requests may still be on their way. */
const inTurn = createQueue();

/** Resolves when the service has heard of every tap so far. What is read of it before may be older than the taps. */
export const tapsHeard = (): Promise<void> => inTurn(async () => {});

/**
 * Tells a service what the student lets Quolo read, in the order of the taps: of two requests at once the earlier one
 * could have the last word. After a failure nobody knows what it may read, so once no tap waits it is asked.
 */
export function createSwitches({
  send,
  tell,
  reread,
}: SwitchPorts): (ids: readonly string[]) => Promise<void> {
  let waiting = 0;
  let failures: unknown[] = [];
  return async (ids) => {
    const sameAccount = noteAccount();
    waiting += 1;
    try {
      await inTurn(async () => {
        if (sameAccount()) await send(ids);
      });
    } catch (failure) {
      failures.push(failure);
    }
    waiting -= 1;
    if (waiting > 0 || failures.length === 0) return;
    const last = failures.at(-1);
    failures = [];
    if (!sameAccount()) return;
    tell(last);
    await reread();
  };
}
