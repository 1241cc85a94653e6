import { isUnreachable } from '@/lib/backend/errors';
import type { ChatMessage } from '@/lib/backend/threads';
import { createStore, type Readable } from '@/lib/controls/store';
import type { ReplaceGone } from '../entry/goneChat';
import type { ChatState } from './chatState';
import type { ThreadVisit } from './openThread';
import { type ChatRow, describeError, historyItems, isConversationGone } from './thread';
import { mergeHistory } from './threadMerge';

export interface HistoryPorts {
  replaceGone: ReplaceGone;
  readMessages: (conversationId: number) => Promise<ChatMessage[]>;
  /** Resolves when nothing slides on the screen, so that a long thread doesn't make it stutter. */
  settled: () => Promise<void>;
  /** The rows are about to go: the list lets go of its place. */
  onEmptied: () => void;
  /** A thread was opened and its rows are there: the list goes to its end, or to the message it was opened at. */
  onOpened: (rows: readonly ChatRow[]) => void;
}

export interface ThreadHistory {
  /** "Loading conversation…" stands in place of the thread. */
  loading: Readable<boolean>;
  /** Reads the thread that is shown. `quietly` is for a topic that should be empty: what is on the screen stays there. */
  load(quietly?: boolean): Promise<void>;
  /** Brings the rows up to date and resolves with them; with null when that failed or something newer runs. */
  refresh(): Promise<readonly ChatRow[] | null>;
  /** A send has joined that what was read may hold as well: the rows are brought up to date now and when it has ended. */
  sendJoined(): void;
  /** All that the backend has of the thread is on the screen. */
  isRead(): boolean;
  /** Drops what is on its way. */
  drop(): void;
  /** A new chat can be written in, although the thread before it was gone, once its topic answers. */
  reopenIfThere(readTopic: () => Promise<unknown>): Promise<void>;
}

/** A thread that couldn't be read for want of a connection is tried again, soon at first. */
const FIRST_RETRY_MS = 4000;
const LAST_RETRY_MS = 16_000;

/** `opensThread`: the chat opens on a thread, so that it is loading before anything has been asked for. */
export function createThreadHistory(
  chat: ChatState,
  ports: HistoryPorts,
  opensThread = false,
): ThreadHistory {
  const loading = createStore(opensThread);
  let newest = 0;
  let opening = false;
  let readsAgain = false;
  /** Where all that the backend has of the thread is on the screen. */
  let read = opensThread ? null : chat.thread.visit();

  /** Reads until no send has ended meanwhile: its answer might be missing from what was read. */
  async function readRows(id: number, isCurrent: () => boolean): Promise<ChatRow[] | null> {
    for (;;) {
      let sendEnded = false;
      const stop = chat.busy.subscribe(() => {
        sendEnded ||= !chat.busy.get();
      });
      try {
        const messages = await ports.readMessages(id);
        if (opening) await ports.settled();
        if (!isCurrent()) return null;
        if (!sendEnded) return historyItems(messages, chat.nextId);
      } finally {
        stop();
      }
    }
  }

  function take(loaded: readonly ChatRow[]): readonly ChatRow[] {
    chat.rows.set((present) => mergeHistory(loaded, present));
    readAgainAfterSend();
    return chat.rows.get();
  }

  /** The reply that grows now may be stored in full by the time it ends, or have begun on an earlier visit. */
  function readAgainAfterSend(): void {
    if (readsAgain || !chat.busy.get()) return;
    readsAgain = true;
    const stop = chat.busy.subscribe(() => {
      if (chat.busy.get()) return;
      stop();
      readsAgain = false;
      // Until then the question may stand there twice.
      const visit = chat.thread.visit();
      readAgain().catch((error) => isUnreachable(error) && readLater(visit, FIRST_RETRY_MS));
    });
  }

  function begin(): { visit: ThreadVisit; isNewest: () => boolean; isCurrent: () => boolean } {
    newest += 1;
    const number = newest;
    const visit = chat.thread.visit();
    const isNewest = () => number === newest;
    return { visit, isNewest, isCurrent: () => isNewest() && visit.isShown() };
  }

  function drop(): void {
    newest += 1;
    opening = false;
    loading.set(false);
    if (chat.thread.id.get() === null) read = chat.thread.visit(); // a new chat
  }

  async function load(quietly = false): Promise<void> {
    const { visit, isNewest, isCurrent } = begin();
    const id = visit.id();
    if (id === null) return drop();
    opening = true;
    loading.set(!quietly);
    if (!quietly) {
      ports.onEmptied();
      chat.rows.set((present) => mergeHistory([], present));
    }
    try {
      const loaded = await readRows(id, isCurrent);
      if (!loaded) return;
      chat.readOnly.set(false);
      read = visit;
      if (quietly && loaded.length === 0) return;
      const rows = take(loaded);
      ports.onOpened(rows);
    } catch (error) {
      if (!isCurrent() || (isConversationGone(error) && (await ports.replaceGone(visit)))) return;
      if (!isCurrent()) return;
      if (isConversationGone(error)) chat.readOnly.set(true);
      if (quietly) return;
      const notice: ChatRow = { id: chat.nextId(), role: 'error', text: describeError(error) };
      chat.rows.set((present) => [notice, ...present]);
      if (isUnreachable(error)) readLater(visit, FIRST_RETRY_MS, ports.onOpened);
    } finally {
      if (isNewest()) {
        opening = false;
        loading.set(false);
      }
    }
  }

  async function readAgain(): Promise<readonly ChatRow[] | null> {
    // The load that runs brings the newest rows anyway, and would never end if this one overtook it.
    if (opening) return null;
    const { visit, isCurrent } = begin();
    const id = visit.id();
    if (id === null) return null;
    const loaded = await readRows(id, isCurrent);
    if (loaded) read = visit;
    return loaded && take(loaded);
  }

  /** After a failure, what is on the screen is still right. */
  const refresh = () => readAgain().catch(() => null);

  function sendJoined(): void {
    readAgainAfterSend();
    void refresh();
  }

  /** The student can only write in a thread that isn't there, not ask for it once more. */
  function readLater(
    visit: ThreadVisit,
    delay: number,
    onRead: (rows: readonly ChatRow[]) => void = () => {},
  ): void {
    setTimeout(async () => {
      if (!visit.isShown()) return;
      let rows: readonly ChatRow[] | null = null;
      try {
        rows = await readAgain();
      } catch (error) {
        if (!isUnreachable(error)) return;
      }
      if (!rows) readLater(visit, Math.min(2 * delay, LAST_RETRY_MS), onRead);
      else onRead(rows);
    }, delay);
  }

  async function reopenIfThere(readTopic: () => Promise<unknown>): Promise<void> {
    if (!chat.readOnly.get()) return;
    const visit = chat.thread.visit();
    try {
      await readTopic();
      if (visit.isShown()) chat.readOnly.set(false);
    } catch {
      // It stays closed.
    }
  }

  return {
    loading: { get: loading.get, subscribe: loading.subscribe },
    load,
    isRead: () => read === chat.thread.visit(),
    refresh,
    sendJoined,
    drop,
    reopenIfThere,
  };
}
