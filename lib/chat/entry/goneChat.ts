import { t } from '@/i18n';
import { getTopic } from '@/lib/backend/topics';
import type { ChatComposer } from '../composer/chatComposer';
import { homeDraftKey } from '../drafts/draftSlot';
import { addBack, joinAttachments, joinTexts, keepRefused, type SavedMessage } from '../drafts/savedMessage';
import type { ChatState } from '../thread/chatState';
import type { ThreadVisit } from '../thread/openThread';
import { returnToDraft, unsentMessage } from '../thread/unsentMessages';
import { threadDeleted } from './deletedChats';
import { forgetLastOpen } from './lastOpenChats';

/**
 * For a chat that the backend doesn't know any more. Another phone may have deleted it, while its topic is still there:
 * then a new chat opens in the topic, with what did not go in the composer. Resolves with false where the topic has gone
 * as well, or nobody can tell.
 */
export type ReplaceGone = (visit: ThreadVisit, unsent?: SavedMessage) => Promise<boolean>;

interface GonePorts {
  topicId: () => number | null;
  composer: Pick<ChatComposer, 'composer' | 'fillComposer' | 'showToast'>;
  startNewChat: () => void;
}

export function replaceGoneChat(
  chat: ChatState,
  { topicId, composer, startNewChat }: GonePorts,
): ReplaceGone {
  function moveOn(unsent: SavedMessage | undefined): void {
    const typed = composer.composer();
    const failed = unsentMessage(chat.rows.get());
    const message = unsent ? keepRefused(failed, unsent) : failed;
    // Otherwise it would all stay behind in the draft of the chat that is gone.
    chat.rows.set([]);
    composer.fillComposer({ text: '', quote: null, attachments: [] });
    startNewChat();
    const waiting = composer.composer();
    // An upload that runs reports to the chat that is gone, so it begins anew like one that waits for a connection.
    const attachments = typed.attachments.map((item) =>
      item.state === 'uploading' ? { ...item, waiting: true } : item,
    );
    const held = {
      text: joinTexts(waiting.text, typed.text),
      quote: typed.quote,
      attachments: joinAttachments(waiting.attachments, attachments),
    };
    composer.fillComposer(message ? addBack(message, held) : held);
    composer.showToast(t('speak.chat_gone'));
  }

  return async (visit, unsent) => {
    const [topic, gone] = [topicId(), visit.id()];
    if (topic === null || gone === null) return false;
    const lives = await getTopic(topic).then(
      ({ trashed_at }) => !trashed_at,
      () => false,
    );
    if (!lives || !chat.sameAccount()) return false;
    if (!visit.isShown()) {
      // What else waits in that chat moves when the student opens it.
      if (unsent) await returnToDraft(homeDraftKey(topic), unsent);
      return true;
    }
    moveOn(unsent);
    threadDeleted(topic, gone);
    void forgetLastOpen(topic, gone);
    return true;
  };
}
