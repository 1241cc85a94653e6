import { userMessage } from '@/lib/backend/errors';
import { showAlert } from '@/lib/controls/dialogs';
import type { AttachingChat } from './attachingChat';
import type { ChatAttachments } from './chatAttachments';

/**
 * The chat's photos and files, whose code comes when first needed: most chats have none. Until then it only watches for
 * a draft that comes back with some.
 */
export interface AttachmentsAtHand {
  /** Does something with them. A browser that can't load the code says so. */
  use(action: (attachments: ChatAttachments) => unknown): Promise<void>;
  /** Brings the code closer, before a press needs it. */
  fetch(): void;
  follow(): () => void;
}

export function attachmentsAtHand(chat: AttachingChat, seeUsage: () => void): AttachmentsAtHand {
  let loading: Promise<ChatAttachments> | null = null;

  function load(): Promise<ChatAttachments> {
    loading ??= import('./chatAttachments').then(
      ({ createChatAttachments }) => createChatAttachments(chat, seeUsage),
      (error) => {
        loading = null; // the next one tries again
        throw error;
      },
    );
    return loading;
  }

  return {
    async use(action) {
      let attachments: ChatAttachments;
      try {
        attachments = await load();
      } catch (error) {
        showAlert(userMessage(error));
        return;
      }
      await action(attachments);
    },
    fetch: () => void load().catch(() => {}), // whoever uses them hears of it
    follow() {
      let left = false;
      let caring = false;
      let stopCaring = () => {};
      const look = () => {
        if (caring || chat.composer.attachments.get().length === 0) return;
        caring = true;
        load().then(
          (attachments) => {
            if (!left) stopCaring = attachments.follow();
          },
          () => {
            caring = false;
          },
        );
      };
      look();
      const stopLooking = chat.composer.attachments.subscribe(look);
      return () => {
        left = true;
        stopLooking();
        stopCaring();
      };
    },
  };
}
