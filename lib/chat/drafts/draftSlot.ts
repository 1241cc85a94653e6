import type { ComposerAttachment } from '@/lib/documents/composerAttachment';
import type { SavedMessage } from './savedMessage';

/** A thread's conversation id, or a text for a chat that has no thread yet. */
export type DraftKey = number | string;

/** What the next new chat of a topic or subject begins with. */
export const homeDraftKey = (topicId: number | null, subjectId?: string): string =>
  topicId === null ? `subject:${subjectId ?? ''}` : `topic:${topicId}`;

/** A new chat's own draft ends with the chat, unless it is stored elsewhere; the others are stored. */
export const isStoredKey = (key: unknown): key is DraftKey =>
  typeof key === 'number' ? Number.isInteger(key) && key > 0 : /^(topic|subject):/.test(String(key));

/** One chat's draft. After an account change it holds nothing and keeps nothing: its screen asks for a new one. */
export interface DraftSlot {
  readonly key: DraftKey;
  images(): readonly ComposerAttachment[];
  update(change: (images: readonly ComposerAttachment[]) => readonly ComposerAttachment[]): void;
  text(): string;
  setText(text: string): void;
  bindTopic(topicId: number): void;
  isLive(attachment: string): boolean;
  setLive(attachment: string, live: boolean): void;
  /** Null while it isn't ready, or when nobody knows since when it is. */
  readyAt(attachment: string): number | null;
  /** Where it is stored although its chat has no thread: under the key of the topic or subject. Null without such a place. */
  storedAt(): DraftKey | null;
  /** Keeps it there from now on, beyond the chat and the app's run. */
  storeAt(key: DraftKey): void;
  /**
   * Keeps a message that may never arrive. If the app ends before the function that this returns is called, the message
   * stands in the draft the next time.
   */
  keepUnsent(message: SavedMessage): () => void;
}
