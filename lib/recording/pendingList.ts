import { storage } from '@/platform/storage';
import { ACCOUNT_KEYS, namespacedKey } from '../account/accountStorage';
import { getActiveAccount, noteAccount } from '../account/activeAccount';
import { createQueue } from '../controls/queue';
import { createStore } from '../controls/store';
import {
  type PendingRecording,
  parsePendingRecordings,
  serializePendingRecordings,
} from './pendingRecordings';

const keyOf = (account: string) => namespacedKey(ACCOUNT_KEYS.pendingRecordings, account);

const read = async (account: string): Promise<PendingRecording[]> =>
  parsePendingRecordings(await storage.getItem(keyOf(account)));

/** The recordings of the account in use that wait for their upload, newest first, in memory and on the phone. */
export function createPendingList(onLoaded: (entries: readonly PendingRecording[]) => void) {
  const entries = createStore<readonly PendingRecording[]>([]);
  const inTurn = createQueue();
  /** Whose list this is. Undefined until it has been read: nothing is written over a list that nobody knows. */
  let owner: string | null | undefined;
  let loading: Promise<void> | null = null;

  /** What memory holds outlives a full or broken storage, and is written with the next change. */
  const write = (): Promise<void> => {
    const [account, list] = [owner, entries.get()];
    if (account == null) return Promise.resolve();
    return inTurn(() => storage.setItem(keyOf(account), serializePendingRecordings(list))).catch(() => {});
  };

  async function load(): Promise<void> {
    const sameAccount = noteAccount();
    const account = await getActiveAccount();
    const stored = account === null ? [] : await inTurn(() => read(account));
    if (!sameAccount()) return;
    // What was recorded while the phone couldn't read its list.
    const early = entries.get();
    owner = account;
    entries.set([...early, ...stored]);
    if (early.length > 0) void write();
    onLoaded(entries.get());
  }

  function save(change: (present: readonly PendingRecording[]) => readonly PendingRecording[]): void {
    const present = entries.get();
    entries.set(change(present));
    if (entries.get() !== present) void write();
  }

  /** Reads the stored list once. Never fails: a list that can't be read now is read the next time. */
  function ready(): Promise<void> {
    loading ??= load().catch(() => {
      loading = null;
    });
    return loading;
  }

  return {
    entries,
    ready,
    /** Lets go of the last account's list and reads the present one's. */
    follow(): Promise<void> {
      owner = undefined;
      loading = null;
      entries.set([]);
      return ready();
    },
    /** For a student who has left meanwhile: the lesson waits until they come back. */
    keepFor: (account: string, entry: PendingRecording): Promise<void> =>
      inTurn(async () =>
        storage.setItem(keyOf(account), serializePendingRecordings([entry, ...(await read(account))])),
      ),
    find: (localId: number): PendingRecording | undefined =>
      entries.get().find((entry) => entry.localId === localId),
    add: (entry: PendingRecording): void => save((present) => [entry, ...present]),
    remove: (localId: number): void =>
      save((present) => present.filter((entry) => entry.localId !== localId)),
    /** Does nothing when the entry has gone. */
    patch(localId: number, changes: Partial<PendingRecording>): void {
      save((present) =>
        present.some((entry) => entry.localId === localId)
          ? present.map((entry) => (entry.localId === localId ? { ...entry, ...changes } : entry))
          : present,
      );
    },
  };
}

export type PendingList = ReturnType<typeof createPendingList>;
