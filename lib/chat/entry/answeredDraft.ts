import { parseBackendDate } from '@/i18n/dates';
import { getConversationMessages, listTopicConversations } from '@/lib/backend/threads';
import type { ChatComposer } from '../composer/chatComposer';
import type { ChatState } from '../thread/chatState';
import { historyItems } from '../thread/thread';
import { dropAnswered, questionCount } from '../thread/unsentMessages';
import { chooseEntryThread } from './lastOpenChats';

/** The phone's clock may be ahead of the backend's by so much. */
const CLOCK_WINDOW_MS = 60_000;

/**
 * For a new chat whose composer holds a message again. The app may have ended after the message had arrived, but before the
 * backend could name its thread: then it stands in the topic's newest chat, answered, and goes from here.
 */
export async function dropAnsweredElsewhere(
  chat: Pick<ChatState, 'thread' | 'nextId'>,
  composer: Pick<ChatComposer, 'slot'>,
  topicId: number | null,
): Promise<void> {
  const returned = composer.slot().returned();
  const [message] = returned;
  if (topicId === null || !message) return;
  const visit = chat.thread.visit();
  const threads = await listTopicConversations(topicId);
  const newest = threads.find(({ id }) => id === chooseEntryThread(threads, null, 0));
  if (!newest?.last_message_at) return;
  if (parseBackendDate(newest.last_message_at).getTime() < message.at - CLOCK_WINDOW_MS) return;
  const rows = historyItems(await getConversationMessages(newest.id), chat.nextId);
  // The same words may have been asked in an older chat since.
  if (questionCount(rows) > 1) return;
  // A photo or file beside it may have made another thread meanwhile, and taken it along.
  if (visit.isShown()) dropAnswered(composer.slot(), rows, returned);
}
