import { t } from '@/i18n';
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
