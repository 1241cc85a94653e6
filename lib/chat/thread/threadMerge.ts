import type { ChatRow } from './thread';
import { unsentRows } from './unsentMessages';

/** Each question that is being answered, and behind it its growing reply. */
export const runningRows = (rows: readonly ChatRow[]): readonly ChatRow[] =>
  rows.filter(({ streaming }, at) => streaming || rows[at + 1]?.streaming);

type Asked = Pick<ChatRow, 'role' | 'text' | 'images'>;

const attachmentIds = ({ images = [] }: Asked): string =>
  images.flatMap(({ attachmentId }) => attachmentId ?? []).join();

export const asksTheSame = (one: Asked, other: Asked): boolean =>
  one.role === 'user' &&
  other.role === 'user' &&
  one.text.trim() === other.text.trim() &&
  attachmentIds(one) === attachmentIds(other);

/**
 * Takes the backend's copy of a running question out of the thread. The same question may have been asked and answered
 * before: that one has an answer which isn't the one that is growing.
 */
function withoutCopy(loaded: readonly ChatRow[], question: ChatRow, reply: ChatRow | undefined) {
  const at = loaded.findLastIndex(({ role, recording }) => role === 'user' && recording === undefined);
  const last = loaded[at];
  if (!last || !asksTheSame(last, question)) return loaded;
  const answer = loaded[at + 1]?.role === 'assistant' ? loaded[at + 1] : undefined;
  const isCopy = !answer || (reply?.text ? answer.text.startsWith(reply.text) : answer.text === '');
  return isCopy ? loaded.filter((row) => row !== last && row !== answer) : loaded;
}

/** Before which loaded row each message that did not go belongs: the one that followed it on the screen. */
function placesOf(unsent: ReadonlySet<ChatRow>, present: readonly ChatRow[], loaded: readonly ChatRow[]) {
  const places = new Map<ChatRow, number>();
  let place = loaded.length;
  for (const row of [...present].reverse()) {
    if (unsent.has(row)) {
      places.set(row, place);
      continue;
    }
    // What was sent on this visit has no server id here yet.
    const at = loaded.findLastIndex(
      ({ serverId, role, text }, index) =>
        index < place &&
        (row.serverId === undefined ? role === row.role && text === row.text : serverId === row.serverId),
    );
    if (at >= 0) place = at;
  }
  return places;
}

/**
 * Rows that are on the screen keep their ids, and stay the same objects where nothing in them has changed: otherwise
 * each reading would draw the whole thread anew. `sent` are the rows whose server ids the screen doesn't know yet.
 */
function keepDrawn(
  history: readonly ChatRow[],
  present: readonly ChatRow[],
  sent: readonly ChatRow[],
): readonly ChatRow[] {
  const known = new Map(present.map((row) => [row.serverId, row]));
  const unnamed = [...sent];
  const drawnAs = (row: ChatRow): ChatRow | undefined => {
    const named = known.get(row.serverId);
    if (named) return named;
    const at = unnamed.findLastIndex(({ role, text }) => role === row.role && text === row.text);
    return at < 0 ? undefined : unnamed.splice(at, 1)[0];
  };
  return [...history]
    .reverse()
    .map((row) => {
      const drawn = drawnAs(row);
      if (!drawn) return row;
      const renewed = { ...row, id: drawn.id };
      return JSON.stringify(renewed) === JSON.stringify(drawn) ? drawn : renewed;
    })
    .reverse();
}

/**
 * The thread as the backend gave it, with what only this phone has: messages that did not go stay where they were, and
 * the questions and replies of running sends stay at the end.
 */
export function mergeHistory(history: readonly ChatRow[], present: readonly ChatRow[]): ChatRow[] {
  const running = runningRows(present);
  const unsent = new Set(unsentRows(present));
  const sent = present.filter(
    (row) => row.serverId === undefined && row.role !== 'error' && !unsent.has(row) && !running.includes(row),
  );
  const loaded = running.reduceRight(
    (rows, row, at) => (row.role === 'user' ? withoutCopy(rows, row, running[at + 1]) : rows),
    keepDrawn(history, present, sent),
  );
  if (unsent.size === 0) return [...loaded, ...running];
  const before = present.filter((row) => !running.includes(row));
  const places = placesOf(unsent, before, loaded);
  const merged: ChatRow[] = [];
  let taken = 0;
  for (const row of unsent) {
    const place = places.get(row) ?? taken;
    merged.push(...loaded.slice(taken, place), row);
    taken = place;
  }
  return [...merged, ...loaded.slice(taken), ...running];
}
