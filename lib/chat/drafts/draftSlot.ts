import type { ComposerAttachment } from '@/lib/documents/composerAttachment';
import type { SavedMessage, SentMessage } from './savedMessage';

/** A thread's conversation id, or a text for the chat that a topic or subject begins next. */
export type DraftKey = number | string;

/** What the next new chat of a topic or subject begins with. */
export const homeDraftKey = (topicId: number | null, subjectId?: string): string =>
  topicId === null ? `subject:${subjectId ?? ''}` : `topic:${topicId}`;

/** For a topic that has yet to find out with which of its chats it opens. What stands there goes along into that one. */
export const openingDraftKey = (topicId: number): string => `opening:${topicId}`;

export const isOpeningKey = (key: DraftKey): boolean => String(key).startsWith('opening:');

/** The draft of a chat that has no thread yet. */
export const isHomeKey = (key: unknown): key is string => /^(topic|subject|opening):/.test(String(key));

export const isStoredKey = (key: unknown): key is DraftKey =>
  typeof key === 'number' ? Number.isInteger(key) && key > 0 : isHomeKey(key);

/** One chat's draft. After an account change it holds nothing and keeps nothing: its screen asks for a new one. */
export interface DraftSlot {
  readonly key: DraftKey;
  images(): readonly ComposerAttachment[];
  update(change: (images: readonly ComposerAttachment[]) => readonly ComposerAttachment[]): void;
  /** What is typed, and behind it the messages that came back. */
  text(): string;
  setText(text: string): void;
  /** The chat's topic. For what waits in a subject's new chat, the one that was made for it. */
  topicId(): number | null;
  bindTopic(topicId: number): void;
  /** A message that did not go stands in the draft again. */
  giveBack(message: SavedMessage): void;
  /** The messages that came back and that the student hasn't taken in hand since. */
  returned(): readonly SentMessage[];
  /** Takes out one that has arrived after all. */
  dropReturned(message: SentMessage): void;
  /** What is typed outlives a chat that never gets a thread. */
  keepWords(): void;
  /** A chat without a thread was left: words that were only typed there go with it, unless something else waits there. */
  leave(): void;
  /**
   * Keeps a message that may never arrive. If the app ends before the function that this returns is called, the message
   * stands in the draft the next time.
   */
  keepUnsent(message: SavedMessage): () => void;
}
