import { parseBackendDate } from '@/i18n/dates';
import { noteAccount } from '@/lib/account/activeAccount';
import { isSince } from '@/lib/backend/clocks';
import { SignedOutError } from '@/lib/backend/errors';
import { type Conversation, getConversationMessages, listTopicConversations } from '@/lib/backend/threads';
import type { ChatComposer } from '../composer/chatComposer';
import { type AskedQuestion, findQuestion } from '../thread/askedQuestion';
import type { ChatState } from '../thread/chatState';
import { type ChatRow, historyItems, rowIds } from '../thread/thread';
import { askedAgain, dropAnswered, questionCount } from '../thread/unsentMessages';

/** The thread that the backend has made for the first message of a new chat, when the phone never heard of it. */
export async function threadMadeFor(
  message: AskedQuestion,
  topicId: number,
): Promise<{ id: number; rows: ChatRow[] } | null> {
  const isNew = ({ last_message_at: written }: Conversation) =>
    written !== null && isSince(parseBackendDate(written).getTime(), message.at);
  const sameAccount = noteAccount();
  for (const { id } of (await listTopicConversations(topicId)).filter(isNew)) {
    if (!sameAccount()) throw new SignedOutError();
    const rows = historyItems(await getConversationMessages(id), rowIds());
    // The same words may have been asked in an older chat since.
    if (questionCount(rows) === 1 && findQuestion(message, rows)) return { id, rows };
  }
  return null;
}

/**
 * For a new chat whose composer holds a message again. The app may have ended after the message had arrived, but before the
 * backend could name its thread: then the chat goes on there. Resolves with whether it does, and is to be read.
 */
export async function findOwnThread(
  chat: Pick<ChatState, 'thread'>,
  composer: Pick<ChatComposer, 'slot'>,
  topicId: number | null,
): Promise<boolean> {
  const slot = composer.slot();
  const returned = slot.returned();
  const [message] = returned;
  if (topicId === null || !message) return false;
  const visit = chat.thread.visit();
  const made = await threadMadeFor(askedAgain(slot, message), topicId);
  if (!made) return false;
  // What was asked or chosen here meanwhile may be making another thread, and takes the message along.
  const endTurn = await visit.turnToMake();
  const isItsOwn = visit.isShown() && visit.isNew();
  if (isItsOwn) visit.name(made.id);
  else if (visit.isShown()) dropAnswered(composer.slot(), made.rows, returned);
  endTurn();
  return isItsOwn;
}
