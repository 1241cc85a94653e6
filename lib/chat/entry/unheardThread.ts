import { parseBackendDate } from '@/i18n/dates';
import { noteAccount } from '@/lib/account/activeAccount';
import { isSince } from '@/lib/backend/clocks';
import { SignedOutError } from '@/lib/backend/errors';
import { type Conversation, getConversationMessages, listTopicConversations } from '@/lib/backend/threads';
import { type AskedQuestion, asksTheSame, isTyped } from '../thread/askedQuestion';
import { type ChatRow, historyItems, rowIds } from '../thread/thread';

/** Whether a thread was made for a question. The same words may stand in an older one, too. */
export function isMadeFor(question: AskedQuestion, thread: readonly ChatRow[]): boolean {
  const first = thread.find(isTyped);
  return (
    first !== undefined && asksTheSame(question, first) && isSince(first.writtenAt ?? Date.now(), question.at)
  );
}

/**
 * The thread that the backend has made for the first question of a new chat, when the phone never heard of it. Any of
 * `questions` may have been the first that arrived.
 */
export async function threadMadeFor(
  questions: readonly AskedQuestion[],
  topicId: number,
): Promise<{ id: number; rows: ChatRow[] } | null> {
  const arrived = questions.filter(({ isOver }) => !isOver);
  if (arrived.length === 0) return null;
  const isNew = ({ last_message_at, created_at }: Conversation) =>
    arrived.some(({ at }) => isSince(parseBackendDate(last_message_at ?? created_at).getTime(), at));
  const sameAccount = noteAccount();
  for (const { id } of (await listTopicConversations(topicId)).filter(isNew)) {
    if (!sameAccount()) throw new SignedOutError();
    const rows = historyItems(await getConversationMessages(id), rowIds());
    if (arrived.some((question) => isMadeFor(question, rows))) return { id, rows };
  }
  return null;
}
