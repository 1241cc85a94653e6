import { noteAccount, onAccountChange } from '@/lib/account/activeAccount';
import { onePerId } from '@/lib/account/onePerId';
import { mayAnswerLater, SignedOutError } from '@/lib/backend/errors';
import { listResources } from '@/lib/backend/materials';
import { listPractice, type PracticeItem } from '@/lib/backend/practice';
import { answerWithin } from '@/lib/backend/reach';
import type { Topic } from '@/lib/backend/topics';
import type { ThreadVisit } from '@/lib/chat/thread/openThread';
import { createStore } from '@/lib/controls/store';
import { retryWhileBusy } from '@/lib/controls/waiting';
import { addPracticeTo } from '@/lib/notebook/additions';
import { deletedPractice } from '../deletedPractice';
import { listenItemFor, listenSources } from './listening';

/** What was made for a topic, its spoken summaries among it. */
export interface MadeItems {
  list: readonly PracticeItem[];
  /** The backend has told of all of it, or refuses to. */
  read: boolean;
  /** Goes up when the list was read and when a summary was added. */
  news: number;
}

/** A press of "Listen". It outlives its chip: whoever comes back to the chat is charged for no second summary. */
interface Wish {
  visit: ThreadVisit;
  /** The summary that it got; null while that is on its way. */
  itemId: number | null;
  /** It was made of files alone, which don't stand for the chat in another stay. */
  ofFiles: boolean;
}

interface Spoken {
  topics: ReadonlyMap<number, MadeItems>;
  wishes: readonly Wish[];
}

const NOTHING: Spoken = { topics: new Map(), wishes: [] };
const UNREAD: MadeItems = { list: [], read: false, news: 0 };

export const spoken = createStore(NOTHING);
onAccountChange(() => spoken.set(NOTHING));

export const madeFor = ({ topics }: Spoken, topicId: number | null): MadeItems =>
  (topicId !== null && topics.get(topicId)) || UNREAD;

/** The latest wish of a stay in a chat, or of an earlier stay in the same one. */
export const wishIn = ({ wishes }: Spoken, visit: ThreadVisit): Wish | undefined =>
  wishes.findLast(
    (wish) =>
      wish.visit === visit ||
      ((wish.visit.id() ?? -1) === visit.id() && (wish.itemId === null || !wish.ofFiles)),
  );

const changeItems = (topicId: number, next: (items: MadeItems) => MadeItems): void =>
  spoken.set((known) => ({
    ...known,
    topics: new Map(known.topics).set(topicId, next(madeFor(known, topicId))),
  }));

/** Takes over how far an item has got. */
export const noteProgress = (topicId: number, item: PracticeItem): void =>
  changeItems(topicId, (known) => ({
    ...known,
    list: known.list.map((other) => (other.id === item.id ? item : other)),
  }));

const reading = onePerId(async ({ id: topicId }: Pick<Topic, 'id'>): Promise<void> => {
  const sameAccount = noteAccount();
  const told = await listPractice(topicId).catch((failure) => {
    if (mayAnswerLater(failure)) throw failure;
    return null; // refused: a new one can be made all the same
  });
  if (!sameAccount()) throw new SignedOutError();
  changeItems(topicId, ({ list, news }) => {
    const newest = Math.max(0, ...(told ?? list).map(({ id }) => id));
    // One that was made meanwhile isn't listed yet.
    const since = list.filter(({ id }) => id > newest);
    return { list: [...since, ...(told ?? list)], read: true, news: news + 1 };
  });
});

/** Reads what the topic has. Fails when the backend can't answer now. */
export const readMadeItems = (topicId: number): Promise<void> => reading({ id: topicId });

/** Between two tries to read what is there, while a press waits for it. */
const READ_AGAIN_MS = 1000;
const pause = () => new Promise<void>((resolve) => setTimeout(resolve, READ_AGAIN_MS));

/** After so long nobody waits for a summary any more, nor should one be charged to them. */
const KNOWN_WAIT_MS = 120_000;

export interface ListenPress {
  topicId: number;
  visit: ThreadVisit;
  /** Whether the backend holds something of the chat, as soon as that is known. */
  chatWritten: () => Promise<boolean>;
  /** The documents in the composer, as materials of the topic. */
  attached: readonly number[];
  /** The summary after which the student has written on. */
  outdated: PracticeItem | null;
}

/** Resolves when it is known what the topic has, or when the backend refuses to tell. */
async function itemsKnown(topicId: number): Promise<void> {
  if (madeFor(spoken.get(), topicId).read && !reading.isUnderWay(topicId)) return;
  await retryWhileBusy(() => readMadeItems(topicId), mayAnswerLater, pause);
}

/** The summary that came to light only after the press. */
function findLate({ topicId, visit, attached, outdated }: ListenPress): PracticeItem | null {
  if (outdated) return null;
  const there = madeFor(spoken.get(), topicId).list.filter(({ id }) => !deletedPractice.get().has(id));
  return listenItemFor(there, null, visit.id(), attached);
}

async function make(
  { topicId, visit, attached, outdated }: ListenPress,
  chatWritten: boolean,
): Promise<PracticeItem | null> {
  const sameAccount = noteAccount();
  const resources = attached.length > 0 ? [] : await listResources(topicId);
  const sources = listenSources(resources, visit.id(), chatWritten, attached);
  if (sources.length === 0) return null;
  const { list, read } = madeFor(spoken.get(), topicId);
  const request = { kind: 'audio', length: 'medium', sources } as const;
  const made = await addPracticeTo(topicId, request, read ? list : null, outdated && [outdated]);
  if (!sameAccount()) throw new SignedOutError();
  changeItems(topicId, (known) => ({
    ...known,
    list: [made, ...known.list.filter(({ id }) => id !== made.id)],
    news: known.news + 1,
  }));
  return made;
}

/** Gets the student a spoken summary: the one that is there, else a new one; null when there is nothing to make it from. */
export async function listenTo(press: ListenPress): Promise<PracticeItem | null> {
  const { visit, attached } = press;
  const wish: Wish = { visit, itemId: null, ofFiles: attached.length > 0 };
  const changeWishes = (next: (wishes: readonly Wish[]) => readonly Wish[]) =>
    spoken.set((known) => ({ ...known, wishes: next(known.wishes) }));
  changeWishes((wishes) => [...wishes, wish]);
  let item: PracticeItem | null = null;
  try {
    const known = Promise.all([attached.length === 0 && press.chatWritten(), itemsKnown(press.topicId)]);
    const [chatWritten] = await answerWithin(known, KNOWN_WAIT_MS);
    item = findLate(press) ?? (await make(press, chatWritten));
    return item;
  } finally {
    const outcome = item ? [{ ...wish, itemId: item.id }] : [];
    changeWishes((wishes) => wishes.flatMap((other) => (other === wish ? outcome : [other])));
  }
}
