import { type ChatMessage, getConversationMessages } from '@/lib/backend/threads';
import type { ChatState } from './chatState';
import type { ChatRow } from './thread';

type Answer = Pick<ChatRow, 'id' | 'role' | 'text'>;

/** The backend's id of an answer that was streamed into the thread: by its text, else by its place from the end. */
export function serverIdOfAnswer(
  rowId: string,
  rows: readonly Answer[],
  messages: readonly Pick<ChatMessage, 'id' | 'role' | 'content'>[],
): number | null {
  const answers = rows.filter(({ role }) => role === 'assistant');
  const at = answers.findIndex(({ id }) => id === rowId);
  const answer = answers[at];
  if (!answer) return null;
  const saved = messages.filter(({ role }) => role === 'assistant');
  const same = saved.findLast(({ content }) => content === answer.text);
  return (same ?? saved[saved.length - (answers.length - at)])?.id ?? null;
}

/** The backend's id of an answer in the thread; null when it has none. */
export async function answerId(chat: ChatState, rowId: string): Promise<number | null> {
  const rows = chat.rows.get();
  const known = rows.find(({ id }) => id === rowId)?.serverId;
  const conversationId = chat.thread.id.get();
  if (known !== undefined || conversationId === null) return known ?? null;
  return serverIdOfAnswer(rowId, rows, await getConversationMessages(conversationId));
}
