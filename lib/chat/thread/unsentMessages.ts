import { noteAccount } from '@/lib/account/activeAccount';
import type { DraftKey } from '../drafts/draftSlot';
import { chatDrafts } from '../drafts/drafts';
import {
  attachmentsAgain,
  type ComposerContent,
  joinAttachments,
  joinTexts,
  keepRefused,
  type SavedMessage,
} from '../drafts/savedMessage';
import type { ChatRow } from './thread';

/** A question whose reply gave way to a notice: like a failed message, only this phone has it. */
const wasRefused = (row: ChatRow, next: ChatRow | undefined): boolean =>
  row.role === 'user' && row.serverId === undefined && !row.spoken && next?.role === 'error';

/** The rows that would be lost if the thread were read again: messages that did not go, with their notices. */
export const unsentRows = (rows: readonly ChatRow[]): ChatRow[] =>
  rows.flatMap((row, index) => {
    const next = rows[index + 1];
    if (row.failed) return [row];
    return next && wasRefused(row, next) ? [row, next] : [];
  });

const isSameMessage = (one: ChatRow, other: ChatRow): boolean =>
  one.role === other.role &&
  one.text === other.text &&
  one.images?.[0]?.attachmentId === other.images?.[0]?.attachmentId;

/**
 * For a question that leaves the thread, because its message stands elsewhere now. Earlier tries that were refused go as
 * well, with their notices: otherwise the message would become a draft twice.
 */
export function withoutQuestion(rows: readonly ChatRow[], id: string): ChatRow[] {
  const question = rows.find((row) => row.id === id);
  const isEarlierTry = (row: ChatRow | undefined, next: ChatRow | undefined) =>
    row !== undefined &&
    question !== undefined &&
    row !== question &&
    isSameMessage(row, question) &&
    wasRefused(row, next);
  return rows.filter(
    (row, at) => row !== question && !isEarlierTry(row, rows[at + 1]) && !isEarlierTry(rows[at - 1], row),
  );
}

/** All that did not go, as one message. What was sent once more counts with its last try. */
export function unsentMessage(rows: readonly ChatRow[]): SavedMessage | null {
  const isSentAgain = (row: ChatRow) =>
    rows.slice(rows.indexOf(row) + 1).some((later) => isSameMessage(row, later));
  return unsentRows(rows)
    .filter((row) => row.role === 'user' && !isSentAgain(row))
    .map(({ text, images = [], quote }) => ({ q: text, images, ...(quote && { quote }) }))
    .reduce(keepRefused, null);
}

/**
 * Whether what stands in the composer is the thread's last question, with its answer: a message that was kept because the
 * app ended before anybody knew that it had arrived.
 */
export function wasAnswered({ text, attachments }: ComposerContent, rows: readonly ChatRow[]): boolean {
  const question = rows.findLast(({ role }) => role === 'user');
  if (!question || question.serverId === undefined || rows.at(-1)?.role !== 'assistant') return false;
  const carried = question.images?.map(({ attachmentId }) => attachmentId) ?? [];
  const isSame = text.trim() === question.text && attachments.length === carried.length;
  return isSame && attachments.every(({ attachmentId }) => carried.includes(attachmentId ?? undefined));
}

/** Gives a message that did not go back to its thread, behind what the student has typed there since. */
export async function returnToDraft(key: DraftKey, message: SavedMessage): Promise<void> {
  const sameAccount = noteAccount();
  // A stored draft must not be taken for a blank one. Once it is known, the message becomes a draft in the same moment as
  // its stored copy goes, so that the app's end can neither lose nor double it.
  if (!chatDrafts.isRead()) await chatDrafts.hydrate().catch(() => {});
  if (!sameAccount()) return;
  const slot = chatDrafts.slot(key);
  slot.setText(joinTexts(slot.text(), message.q));
  slot.update((images) => joinAttachments(images, attachmentsAgain(message.images)));
}
