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
  /** Two additions of the same name are the same one, tried again. */
  name: string;
  send: () => Promise<Row>;
  list: () => Promise<readonly Row[]>;
  /** The list as it is known; null when it has to be read. */
  known: Rows<Row>;
  /** Whether a row that is new in the list can be this addition. */
  fits: (row: Row) => boolean;
}

/** Nobody waits longer for a list that only a lost reply would need. */
const LIST_DEADLINE_MS = 2000;

/** Additions that got no reply, with the rows that were there before: any of them may have been made. */
const unanswered = new Map<string, ReadonlySet<number>>();
onAccountChange(() => unanswered.clear());

const idsOf = (rows: readonly { id: number }[]): ReadonlySet<number> => new Set(rows.map(({ id }) => id));

/** A refusal says that nothing was made. Without one, nobody knows. */
const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError && error.status >= 400 && error.status < 500;

/** Adds one row, also when the reply to the first try got lost after the work was done. */
async function addOnce<Row extends { id: number }>(addition: Addition<Row>): Promise<Row> {
  const { name, send, list, known, fits } = addition;
  const sameAccount = noteAccount();
  let before = unanswered.get(name);
  if (before) {
    const there = before;
    const made = (await list()).find((row) => !there.has(row.id) && fits(row));
    if (made) {
      unanswered.delete(name);
      return made;
    }
  } else {
    const rows = known ?? (await withDeadline(list(), LIST_DEADLINE_MS, 'list').catch(() => null));
    if (rows) before = idsOf(rows);
  }
  if (!sameAccount()) throw new SignedOutError();
  try {
    const row = await send();
    unanswered.delete(name);
    return row;
  } catch (error) {
    if (isRefusal(error)) unanswered.delete(name);
    else if (before) unanswered.set(name, before);
    throw error;
  }
}

export const addNoteTo = (topicId: number, title: string, text: string, known: Rows<Resource>) =>
  addOnce({
    name: `note ${topicId} ${text}`,
    send: () => createTextResource(topicId, title, text),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === 'text' && row.title === title,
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
    name: `link ${topicId} ${address}`,
    send: () => (kind === 'youtube' ? createYoutubeResource : createUrlResource)(topicId, address),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === kind && placeOf(row.source_meta) === placeOf(address),
  });
}

export const addPracticeTo = (topicId: number, request: PracticeRequest, known: Rows<PracticeItem>) =>
  addOnce({
    name: `practice ${topicId} ${JSON.stringify(request)}`,
    send: () => createPractice(topicId, request),
    list: () => listPractice(topicId),
    known,
    fits: (item) => itemKind(item) === itemKind(request),
  });
