import { t } from '@/i18n';
import { deleteChatAttachment } from '@/lib/backend/attachments';
import { isUnreachable } from '@/lib/backend/errors';
import { showAlert } from '@/lib/controls/dialogs';
import { AttachStepError } from '@/lib/documents/photos/attachFailures';
import {
  chatHeldCount,
  type UploadAllowance,
  uploadAllowance,
  uploadRoom,
  uploadTap,
} from '@/lib/usage/uploadAllowance';
import type { ChatUsage } from '../chatUsage';
import type { ChatComposer } from '../composer/chatComposer';
import type { DraftSlot } from '../drafts/draftSlot';
import { chatDrafts } from '../drafts/drafts';
import type { ChatHome } from '../entry/chatHome';
import type { ChatState } from '../thread/chatState';
import type { ThreadVisit } from '../thread/openThread';

/** What attachments need of the chat that they are added to. */
export interface AttachingChat
  extends Pick<ChatState, 'thread' | 'rows' | 'left' | 'sameAccount' | 'homeKey'> {
  home: Pick<ChatHome, 'prepare' | 'exists' | 'topicId'>;
  composer: Pick<ChatComposer, 'slot' | 'attachments' | 'showToast'>;
  usage: ChatUsage;
}

export const allowanceOf = ({ usage }: AttachingChat): UploadAllowance => uploadAllowance(usage.plan.get());

export const roomIn = (chat: AttachingChat): number =>
  uploadRoom(allowanceOf(chat), chat.composer.attachments.get(), chatHeldCount(chat.rows.get()));

/** How many more photos or files the chat takes. Tells the student when there is no room, and gives 0. */
export function roomOrNotice(chat: AttachingChat): number {
  const tap = uploadTap(allowanceOf(chat), roomIn(chat));
  if (tap.kind === 'pick') return tap.room;
  showAlert(tap.message);
  return 0;
}

/**
 * The draft of the thread that an attachment was chosen in. While there is none, for want of a connection, it is the
 * composer's, which then outlives the app like a thread's.
 */
export function slotIn({ composer, homeKey }: AttachingChat, visit: ThreadVisit): DraftSlot {
  const id = visit.id();
  if (id !== null) return chatDrafts.slot(id);
  const slot = composer.slot();
  slot.storeAt(homeKey());
  return slot;
}

/** Whether a connection would have helped. */
export const wasOffline = (error: unknown): boolean =>
  isUnreachable(error instanceof AttachStepError ? error.cause : error);

/** An attachment that no message will carry. What can't be deleted now is the backend's to clear away. */
export const letGo = (attachmentId: number): void => {
  deleteChatAttachment(attachmentId).catch(() => {});
};

/** Leads from a refusal for want of budget to the figures. */
export const seeUsageButtons = (seeUsage: () => void) =>
  [
    { text: t('common.not_now'), style: 'cancel' },
    { text: t('limit.see_usage'), onPress: seeUsage },
  ] as const;
