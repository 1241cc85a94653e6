import { getConversationMessages, listTopicConversations } from '@/lib/backend/threads';
import type { ChatComposer } from '../composer/chatComposer';
import type { ChatState } from '../thread/chatState';
import { historyItems } from '../thread/thread';
import { wasAnswered } from '../thread/unsentMessages';
import { chooseEntryThread } from './lastOpenChats';

/**
 * For a new chat whose composer holds a message again. The app may have ended after the message had arrived, but before the
 * backend could name its thread: then it stands in the topic's newest chat, answered, and goes from here.
 */
export async function dropAnswered(
  chat: Pick<ChatState, 'thread' | 'nextId'>,
  composer: Pick<ChatComposer, 'composer' | 'fillComposer'>,
  topicId: number | null,
): Promise<void> {
  if (topicId === null) return;
  const visit = chat.thread.visit();
  const threads = await listTopicConversations(topicId);
  const newest = chooseEntryThread(threads, null, 0);
  if (newest === 0) return;
  const rows = historyItems(await getConversationMessages(newest), chat.nextId);
  const held = composer.composer();
  if (!visit.isShown() || visit.id() !== null || !wasAnswered(held, rows)) return;
  composer.fillComposer({ text: '', quote: held.quote, attachments: [] });
}
