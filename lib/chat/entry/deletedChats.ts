import { deleteChatAttachment } from '@/lib/backend/attachments';
import { deleteTopicConversation } from '@/lib/backend/threads';
import { trashTopic } from '@/lib/backend/topics';
import { forgetThreadDraft, forgetTopicDrafts } from '../drafts/drafts';
import { whileDeleting } from './beingDeleted';
import { forgetLastChat, replaceLastChat } from './lastChat';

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

/** For a chat in which nothing has begun. One that can't be deleted now stays in the notebook as an empty one. */
export async function deleteUnusedChat(topicId: number, conversationId: number): Promise<void> {
  try {
    const { next_conversation_id: next } = await deleteTopicConversation(topicId, conversationId);
    // The student may have opened it from the notebook.
    await replaceLastChat({ topicId, conversationId }, next);
  } catch {}
}

/** Called when one chat of a topic was deleted. */
export function threadDeleted(topicId: number, conversationId: number): void {
  forgetLastChat({ topicId, conversationId });
  releaseAttachments(forgetThreadDraft(conversationId));
}
