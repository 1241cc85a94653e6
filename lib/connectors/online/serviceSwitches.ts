import { noteAccount, onAccountChange } from '@/lib/account/activeAccount';
import { createQueue } from '@/lib/controls/queue';

/** Tells a service the ids of all that is on. */
export type SendSwitches = (ids: readonly string[]) => Promise<unknown>;

interface SwitchPorts {
  send: SendSwitches;
  tell: (failure: unknown) => void;
  /** Shows what the service may really read. */
  reread: () => Promise<void>;
}

/**
 * One for each service, so that a service which doesn't answer holds up no other, and no other student. They outlive a
 * visit, whose last requests may still be on their way at the next one.
 */
const queues = new Map<SendSwitches, ReturnType<typeof createQueue>>();
onAccountChange(() => queues.clear());

function queueOf(send: SendSwitches): ReturnType<typeof createQueue> {
  const queue = queues.get(send) ?? createQueue();
  queues.set(send, queue);
  return queue;
}

/** Reads a service's list when it has heard of every tap so far: what it answers before may be older than the taps. */
export const afterTaps =
  <Rows>(send: SendSwitches, ask: () => Promise<Rows>) =>
  (): Promise<Rows> =>
    queueOf(send)(async () => {}).then(ask);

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
      await queueOf(send)(async () => {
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
