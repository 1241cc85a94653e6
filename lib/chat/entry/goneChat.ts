import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { isGone } from '@/lib/backend/deletions';
import { type Conversation, getConversationMessages } from '@/lib/backend/threads';
import { getTopic } from '@/lib/backend/topics';
import type { ChatComposer } from '../composer/chatComposer';
import { homeDraftKey } from '../drafts/draftSlot';
import { chatDrafts } from '../drafts/drafts';
import type { SavedMessage } from '../drafts/savedMessage';
import type { ChatState } from '../thread/chatState';
import type { ThreadVisit } from '../thread/openThread';
import { returnToDraft, unsentMessages } from '../thread/unsentMessages';
import { threadDeleted } from './deletedChats';
import { forgetLastOpen } from './lastOpenChats';

/**
 * For a chat that the backend doesn't know any more. Another phone may have deleted it, while its topic is still there:
 * then a new chat opens in the topic, with what did not go in the composer. Resolves with false where the topic has gone
 * as well, or nobody can tell. `takeUnsent` gives the message that met with this, and lets go of its stored copy in the
 * same moment: the app's end would double it.
 */
export type ReplaceGone = (visit: ThreadVisit, takeUnsent?: () => SavedMessage) => Promise<boolean>;

interface GonePorts {
  topicId: () => number | null;
  composer: Pick<ChatComposer, 'giveBack' | 'showToast'>;
  startNewChat: () => void;
}

export function replaceGoneChat(
  chat: ChatState,
  { topicId, composer, startNewChat }: GonePorts,
): ReplaceGone {
  function moveOn(gone: number, takeUnsent?: () => SavedMessage): void {
    const failed = unsentMessages(chat.rows.get());
    // Otherwise it would all stay behind in the draft of the chat that is gone.
    chat.rows.set([]);
    startNewChat();
    chatDrafts.move(gone, chat.homeKey());
    // Nothing of it has arrived.
    for (const { sent, ...message } of takeUnsent ? [...failed, takeUnsent()] : failed)
      composer.giveBack(message);
    composer.showToast(t('speak.chat_gone'));
  }

  return async (visit, takeUnsent) => {
    const [topic, gone] = [topicId(), visit.id()];
    if (topic === null || gone === null) return false;
    const lives = await getTopic(topic).then(
      ({ trashed_at }) => !trashed_at,
      () => false,
    );
    if (!lives || !chat.sameAccount()) return false;
    if (!visit.isShown()) {
      // What else waits in that chat moves when the student opens it.
      if (takeUnsent) await returnToDraft(homeDraftKey(topic), takeUnsent());
      return true;
    }
    moveOn(gone, takeUnsent);
    threadDeleted(topic, gone);
    void forgetLastOpen(topic, gone);
    return true;
  };
}

/**
 * Another phone may have deleted chats in which something waits. It goes along into the one that the topic opens with.
 * `threads` are the topic's; where none is left, that is a new chat.
 */
export async function takeFromDeletedChats(
  topicId: number,
  opened: Pick<ThreadVisit, 'id'>,
  threads: readonly Pick<Conversation, 'id'>[],
): Promise<void> {
  const sameAccount = noteAccount();
  const there = new Set(threads.map(({ id }) => id));
  const known = opened.id();
  if (known !== null && !there.has(known)) return;
  await chatDrafts.hydrate().catch(() => {}); // what memory holds goes along all the same
  for (const thread of chatDrafts.threadsOf(topicId).filter((id) => !there.has(id))) {
    // It may also have been made since the list was asked for.
    const wasDeleted = await getConversationMessages(thread).then(() => false, isGone);
    if (wasDeleted && sameAccount()) chatDrafts.move(thread, opened.id() ?? homeDraftKey(topicId));
  }
}
