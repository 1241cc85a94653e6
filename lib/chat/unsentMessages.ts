import { noteAccount } from '@/lib/account/activeAccount';
import type { DraftKey } from './draftSlot';
import { chatDrafts } from './drafts';
import { attachmentsAgain, joinTexts, type SavedMessage } from './savedMessage';
import type { ChatRow } from './thread';

/** A question whose reply gave way to a notice: like a failed message, only this phone has it. */
const wasRefused = (row: ChatRow, next: ChatRow | undefined): boolean =>
  row.role === 'user' && row.serverId === undefined && next?.role === 'error';

/** The rows that would be lost if the thread were read again: messages that did not go, with their notices. */
export const unsentRows = (rows: readonly ChatRow[]): ChatRow[] =>
  rows.flatMap((row, index) => {
    const next = rows[index + 1];
    if (row.failed) return [row];
    return next && wasRefused(row, next) ? [row, next] : [];
  });

/** The last message that did not go, nor with another try since. */
export function lastUnsentText(rows: readonly ChatRow[]): string {
  const unsent = unsentRows(rows);
  const wentLater = ({ text }: ChatRow, since: readonly ChatRow[]): boolean =>
    since.some((later) => later.role === 'user' && later.text === text && !unsent.includes(later));
  const last = unsent.findLast(
    (row) => row.role === 'user' && row.text.trim() !== '' && !wentLater(row, rows.slice(rows.indexOf(row))),
  );
  return last?.text ?? '';
}

async function changeDraft(key: DraftKey, change: (slot: ReturnType<typeof chatDrafts.slot>) => void) {
  const sameAccount = noteAccount();
  // A stored draft must not be taken for a blank one.
  await chatDrafts.hydrate().catch(() => {});
  if (sameAccount()) change(chatDrafts.slot(key));
}

/** Leaves a text in a thread's draft for the next visit, unless the student has begun another one there. */
export const leaveInDraft = (key: DraftKey, text: string): Promise<void> =>
  changeDraft(key, (slot) => {
    if (text.trim() !== '' && slot.text().trim() === '') slot.setText(text);
  });

/** Gives a message that did not go back to its thread, behind what the student has typed there since. */
export const returnToDraft = (key: DraftKey, message: SavedMessage): Promise<void> =>
  changeDraft(key, (slot) => {
    slot.setText(joinTexts(slot.text(), message.q));
    slot.update((images) => (images.length > 0 ? images : attachmentsAgain(message.images)));
  });
