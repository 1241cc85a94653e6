import { noteAccount } from '@/lib/account/activeAccount';
import { deleteChatAttachment } from '@/lib/backend/attachments';
import { isGone } from '@/lib/backend/deletions';
import { type Conversation, getConversationMessages } from '@/lib/backend/threads';
import { trashTopic } from '@/lib/backend/topics';
import { createStore, type Store } from '@/lib/controls/store';
import { homeDraftKey } from '../drafts/draftSlot';
import { chatDrafts, forgetThreadDraft, forgetTopicDrafts } from '../drafts/drafts';
import type { ChatState } from '../thread/chatState';
import type { ThreadVisit } from '../thread/openThread';
import { type DeletedChat, forgetLastChat } from './lastChat';

/** What the student is deleting and the backend hasn't answered yet. */
const deletions = createStore<readonly DeletedChat[]>([]);

/** Deletes a chat or a topic. Until that is answered it takes nothing in, because it would be deleted as well. */
export async function whileDeleting<Answer>(
  deleted: DeletedChat,
  request: () => Promise<Answer>,
): Promise<Answer> {
  deletions.set((others) => [...others, deleted]);
  try {
    return await request();
  } finally {
    deletions.set((all) => all.filter((other) => other !== deleted));
  }
}

/** Tells an open chat whether it is being deleted, until the function that this returns is called. */
export function followDeletions(
  { thread, beingDeleted }: Pick<ChatState, 'thread' | 'beingDeleted'>,
  topicId: Pick<Store<number | null>, 'get' | 'subscribe'>,
): () => void {
  const isThis = (deleted: DeletedChat): boolean =>
    deleted.topicId === topicId.get() &&
    (deleted.conversationId === undefined || deleted.conversationId === thread.id.get());
  const note = () => beingDeleted.set(deletions.get().some(isThis));
  note();
  const stops = [deletions, topicId, thread.id].map((store) => store.subscribe(note));
  return () => {
    for (const stop of stops) stop();
  };
}

/** Nobody waits for this, and what can't be deleted now is the backend's to clear away. */
async function releaseAttachments(forgotten: Promise<number[]>): Promise<void> {
  for (const id of await forgotten) deleteChatAttachment(id).catch(() => {});
}

/** Moves a topic to Recently deleted. */
export async function deleteTopic(topicId: number): Promise<void> {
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
