import { createStore, type Store } from '@/lib/controls/store';

/** So long a first message waits for the choice of the thread that the chat opens with. */
export const ENTRY_WAIT_MS = 3000;

/**
 * One stay in a thread. Whatever takes time notes the visit at its start, so that its late result neither moves a
 * student who has gone on to another thread nor lands there.
 */
export interface ThreadVisit {
  isShown(): boolean;
  /** The thread's conversation id; null while the backend has no such thread. */
  id(): number | null;
  /** The thread got its id. */
  name(id: number): void;
  /** Resolves when the chat knows with which thread it opens. It soon gives up on a slow choice. */
  entered(): Promise<void>;
  /**
   * Whatever may make the thread takes its turn first, or there would be two. The turn may have to wait, and the thread
   * may exist when it comes. It lasts until the function that it resolves with is called.
   */
  turnToMake(): Promise<() => void>;
}

/** The thread that a chat screen shows. */
export interface OpenThread {
  /** Its conversation id. */
  id: Pick<Store<number | null>, 'get' | 'subscribe'>;
  visit(): ThreadVisit;
  /** Goes to another thread, or with null to a new chat. */
  show(id: number | null): void;
  /**
   * Opens the thread that is being chosen, or `fallback` where the choice fails or takes too long for a waiting message.
   * Resolves with the thread to load; with null when there is none, or when the student has gone elsewhere meanwhile.
   */
  enter(choice: Promise<number | null>, fallback: number | null): Promise<number | null>;
}

export function createOpenThread(first: number | null): OpenThread {
  const shown = createStore(first);
  /** The choice of the thread that the chat opens with. */
  let entry: { visit: ThreadVisit; made: Promise<unknown>; giveUp: () => void } | null = null;

  function begin(known: number | null): ThreadVisit {
    let id = known;
    let lastTurn: Promise<void> = Promise.resolve();
    const visit: ThreadVisit = {
      isShown: () => current === visit,
      id: () => id,
      name(given) {
        id = given;
        if (current === visit) shown.set(given);
      },
      async entered() {
        if (id !== null || entry?.visit !== visit) return;
        const { made, giveUp } = entry;
        const waiting = setTimeout(giveUp, ENTRY_WAIT_MS);
        await made;
        clearTimeout(waiting);
      },
      async turnToMake() {
        const before = lastTurn;
        let end = () => {};
        lastTurn = new Promise((resolve) => {
          end = resolve;
        });
        await before;
        return end;
      },
    };
    return visit;
  }

  let current = begin(first);

  return {
    id: { get: shown.get, subscribe: shown.subscribe },
    visit: () => current,
    show(id) {
      current = begin(id);
      shown.set(id);
    },
    enter(choice, fallback) {
      const visit = current;
      let giveUp = () => {};
      const gaveUp = new Promise<number | null>((resolve) => {
        giveUp = () => resolve(fallback);
      });
      const made = Promise.race([choice.catch(() => fallback), gaveUp]).then((id) => {
        // A thread that got its id meanwhile is the student's own choice.
        if (id === null || visit.id() !== null) return null;
        visit.name(id);
        return visit.isShown() ? id : null;
      });
      entry = { visit, made, giveUp };
      return made;
    },
  };
}

/** The thread's id, from the backend if there is no such thread yet. */
export async function threadIdFor(visit: ThreadVisit, make: () => Promise<number>): Promise<number> {
  await visit.entered();
  const known = visit.id();
  if (known !== null) return known;
  const endTurn = await visit.turnToMake();
  try {
    const id = visit.id() ?? (await make());
    visit.name(id);
    return id;
  } finally {
    endTurn();
  }
}
