import { deleteChatAttachment } from '@/lib/backend/attachments';
import { trashTopic } from '@/lib/backend/topics';
import { forgetThreadDraft, forgetTopicDrafts } from '../drafts/drafts';
import { whileDeleting } from './beingDeleted';
import { forgetLastChat } from './lastChat';

/** Nobody waits for this, and what can't be deleted now is the backend's to clear away. */
async function releaseAttachments(forgotten: Promise<number[]>): Promise<void> {
  for (const id of await forgotten) deleteChatAttachment(id).catch(() => {});
}

export async function moveTopicToTrash(topicId: number): Promise<void> {
  await whileDeleting({ topicId }, () => trashTopic(topicId));
  topicsDeleted([topicId]);
}

/** Called when topics have gone to Recently deleted: the phone lets go of their last chat, drafts and attachments. */
export function topicsDeleted(topicIds: readonly number[]): void {
  for (const topicId of topicIds) forgetLastChat({ topicId });
  releaseAttachments(forgetTopicDrafts(topicIds));
}

/** Called when one chat of a topic was deleted. */
export function threadDeleted(topicId: number, conversationId: number): void {
  forgetLastChat({ topicId, conversationId });
  releaseAttachments(forgetThreadDraft(conversationId));
}
