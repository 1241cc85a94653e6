import type { Store } from '@/lib/controls/store';
import type { ChatRow } from './thread';

/** How long the backend works on a row, and how it is looked after meanwhile. */
interface RowWork {
  /** Names the item behind a row that is being worked on; null for every other row. */
  itemOf: (row: ChatRow) => number | null;
  pollMs: number;
  /** `counts` tells whether anybody still wants to know. */
  read: (itemId: number, counts: () => boolean) => Promise<void>;
}

/** Reads the rows that are being worked on again and again, until the function that it returns is called. */
export function followRowWork(
  rows: Pick<Store<readonly ChatRow[]>, 'get' | 'subscribe'>,
  { itemOf, pollMs, read }: RowWork,
): () => void {
  let followed = '';
  let stopReading = () => {};
  const look = () => {
    const items = rows.get().flatMap((row) => itemOf(row) ?? []);
    const names = items.join();
    if (names === followed) return;
    followed = names;
    stopReading();
    stopReading = () => {};
    if (items.length === 0) return;
    let counts = true;
    const timer = setInterval(() => {
      for (const item of items) void read(item, () => counts);
    }, pollMs);
    stopReading = () => {
      counts = false;
      clearInterval(timer);
    };
  };
  look();
  const stopLooking = rows.subscribe(look);
  return () => {
    stopLooking();
    stopReading();
  };
}
