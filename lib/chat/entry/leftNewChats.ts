import { onAccountChange } from '@/lib/account/activeAccount';
import { isInComposer } from '../composer/chatComposer';
import { type DraftKey, homeDraftKey } from '../drafts/draftSlot';
import { chatDrafts, isWaitingIn } from '../drafts/drafts';
import type { ChatState } from '../thread/chatState';
import type { ThreadInMaking } from '../thread/openThread';
import { type ChatBeginning, isUnderWay } from './chatBeginning';
import type { ChatHome } from './chatHome';
import { lastChatWhenLeft } from './lastChat';
import { lastOpenWhenLeft } from './lastOpenChats';
import type { ChatEntry } from './topicEntry';

/** By home: the new chat that was left last, while its draft stands there. It goes with that chat's thread. */
const leftNewChats = new Map<DraftKey, ChatBeginning>();
onAccountChange(() => leftNewChats.clear());

/** A chat takes over the draft that stands in its composer from one that was left. */
export function takeLeftDraft(key: DraftKey, thread: ThreadInMaking): void {
  if (leftNewChats.get(key)?.thread !== thread) leftNewChats.delete(key);
}

/**
 * For a subject's new chat in which something waits that did not seem to go. It may have arrived all the same, so the chat
 * goes on in the topic that was made for it.
 */
export function waitingNewChat({ topicId, resumeId, subjectId }: ChatEntry): ChatBeginning | null {
  if (topicId !== null || resumeId !== null) return null;
  const key = homeDraftKey(null, subjectId);
  const left = leftNewChats.get(key);
  return left && isWaitingIn(key) && !isUnderWay(left.thread) ? left : null;
}

/** Nothing can go on in a topic that was deleted. */
export function forgetLeftChats(topicIds: readonly number[]): void {
  for (const [key, { topic }] of leftNewChats)
    if (topicIds.includes(topic.get()?.id ?? 0)) leftNewChats.delete(key);
}

/**
 * For a new chat that is left. What waits for a thread that comes when nobody is looking goes there, and its topic and its
 * subject open there next time.
 */
export function followLateThread(chat: ChatState, home: ChatHome, beginning: ChatBeginning): void {
  const { thread, homeKey, readOnly, sameAccount } = chat;
  const visit = thread.visit();
  if (!visit.isNew()) return;
  const { thread: late } = visit;
  const left = homeKey();
  if (readOnly.get()) leftNewChats.delete(left);
  else leftNewChats.set(left, { ...beginning, thread: late });
  const rememberLast = lastChatWhenLeft(home.subjectId);
  const rememberOpen = lastOpenWhenLeft(home.topicId.get());
  const stop = late.id.subscribe(() => {
    stop();
    const [topicId, conversationId] = [home.topicId.get(), late.id.get()];
    if (topicId === null || conversationId === null || !sameAccount()) return;
    if (leftNewChats.get(left)?.thread === late && !isInComposer(left)) {
      chatDrafts.move(left, conversationId);
      chatDrafts.slot(conversationId).bindTopic(topicId);
    }
    void rememberOpen(topicId, conversationId);
    void rememberLast(topicId, conversationId);
  });
}
