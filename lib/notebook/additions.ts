import { noteAccount, onAccountChange } from '../account/activeAccount';
import { ApiError, SignedOutError } from '../backend/errors';
import {
  createTextResource,
  createUrlResource,
  createYoutubeResource,
  listResources,
  type Resource,
} from '../backend/materials';
import { createPractice, listPractice, type PracticeItem, type PracticeRequest } from '../backend/practice';
import { withDeadline } from '../controls/waiting';
import { itemKind } from './practice';
import { youtubeIdFromUrl } from './videoLinks';

type Rows<Row> = readonly Row[] | null;

interface Addition<Row> {
  /** Additions of one sort can be taken for each other: "note 7" for the notes of a topic. */
  sort: string;
  /** Two additions of the same sort and content are the same one, tried again. */
  content: string;
  send: () => Promise<Row>;
  list: () => Promise<readonly Row[]>;
  /** The list as it is known; null when it has to be read. */
  known: Rows<Row>;
  /** Whether a row that is new in the list can be this addition. */
  fits: (row: Row) => boolean;
}

/** Nobody waits longer for a list that only a lost reply would need. */
const LIST_DEADLINE_MS = 2000;

/**
 * Additions that got no reply: any of them may have been made. With the rows that are none of them, because they were
 * there before or came of another addition.
 */
const unanswered = new Map<string, Set<number>>();
onAccountChange(() => unanswered.clear());

/** A refusal says that nothing was made. Without one, nobody knows. */
const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError && error.status >= 400 && error.status < 500;

/** Adds one row, also when the reply to the first try got lost after the work was done. */
async function addOnce<Row extends { id: number }>(addition: Addition<Row>): Promise<Row> {
  const { sort, content, send, list, known, fits } = addition;
  const name = `${sort} ${content}`;
  const sameAccount = noteAccount();
  const answeredBy = (row: Row): Row => {
    unanswered.delete(name);
    for (const [other, strangers] of unanswered) if (other.startsWith(`${sort} `)) strangers.add(row.id);
    return row;
  };
  let strangers = unanswered.get(name);
  const noteRows = (rows: readonly Row[]): void => {
    strangers = new Set(rows.map(({ id }) => id));
  };
  let listed = Promise.resolve();
  if (strangers) {
    const made = (await list()).find((row) => !strangers?.has(row.id) && fits(row));
    if (made) return answeredBy(made);
  } else if (known) noteRows(known);
  else {
    listed = list().then(noteRows, () => {});
    await withDeadline(listed, LIST_DEADLINE_MS, 'list').catch(() => {});
  }
  if (!sameAccount()) throw new SignedOutError();
  try {
    return answeredBy(await send());
  } catch (error) {
    if (isRefusal(error)) unanswered.delete(name);
    // On a slow connection the list comes only now. It was asked for before the addition all the same.
    else void listed.then(() => strangers && sameAccount() && unanswered.set(name, strangers));
    throw error;
  }
}

const plain = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** Whether a listed note can have this text. Lists may hold no more than its first words. */
function beginsLike(text: string, { content, content_preview: preview }: Resource): boolean {
  if (content != null) return plain(content) === plain(text);
  return plain(text).startsWith(plain((preview ?? '').replace(/(…|\.{3})\s*$/, '')));
}

export const addNoteTo = (topicId: number, title: string, text: string, known: Rows<Resource>) =>
  addOnce({
    sort: `note ${topicId}`,
    content: text,
    send: () => createTextResource(topicId, title, text),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === 'text' && row.title === title && beginsLike(text, row),
  });

/** The backend completes what a student types: "example.org" comes back as "https://example.org/". */
const bareAddress = (address: string | null): string =>
  (address ?? '')
    .replace(/^https?:\/\//i, '')
    .replace(/\/$/, '')
    .toLowerCase();

export function addLinkTo(
  topicId: number,
  kind: 'url' | 'youtube',
  address: string,
  known: Rows<Resource> = null,
): Promise<Resource> {
  const placeOf = (link: string | null) =>
    (kind === 'youtube' ? youtubeIdFromUrl(link) : null) ?? bareAddress(link);
  return addOnce({
    sort: `link ${topicId}`,
    content: address,
    send: () => (kind === 'youtube' ? createYoutubeResource : createUrlResource)(topicId, address),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === kind && placeOf(row.source_meta) === placeOf(address),
  });
}

/** `seen` are the items that stood there when the student decided to ask for another one. */
export const addPracticeTo = (
  topicId: number,
  request: PracticeRequest,
  known: Rows<PracticeItem>,
  seen: Rows<PracticeItem> = null,
) =>
  addOnce({
    sort: `practice ${topicId}`,
    content: JSON.stringify(request),
    send: () => createPractice(topicId, request),
    list: () => listPractice(topicId),
    known,
    fits: (item) => itemKind(item) === itemKind(request) && !seen?.some(({ id }) => id === item.id),
  });
