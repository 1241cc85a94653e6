import type { ComposerAttachment } from '@/lib/documents/composerAttachment';
import { draftTextOnOpen } from './draftOpening';
import { type ChatDraft, draftImage } from './draftRecords';
import type { DraftKey } from './draftSlot';
import { addBack, type ComposerContent, joinTexts, type SavedMessage } from './savedMessage';

/** One chat's draft while the app runs. */
export interface Draft {
  text: string;
  topicId: number | null;
  at: number;
  images: readonly ComposerAttachment[];
  /** When each ready attachment became ready. */
  readyAt: Map<string, number>;
  /** Attachments whose upload runs in this process. */
  live: Set<string>;
  /** Messages that have left the composer and may never arrive. */
  unsent: Set<SavedMessage>;
  /** Where the draft of a chat without a thread is stored. Null when it ends with the chat. */
  storedAt: DraftKey | null;
}

/** Always the same list, so that screens comparing it see no change. */
export const NO_IMAGES: readonly ComposerAttachment[] = [];

export const emptyDraft = (at: number): Draft => ({
  text: '',
  topicId: null,
  at,
  images: NO_IMAGES,
  readyAt: new Map(),
  live: new Set(),
  unsent: new Set(),
  storedAt: null,
});

export const hasContent = ({ text, images, unsent }: Draft): boolean =>
  text !== '' || images.length > 0 || unsent.size > 0;

/** The draft as the next run of the app is to find it: with the messages that may never arrive. */
export function draftRecord({ text, topicId, at, images, readyAt, unsent }: Draft): ChatDraft {
  let found: ComposerContent = { text, quote: null, attachments: images };
  for (const message of unsent) found = addBack(message, found);
  const readySince = ({ key, state }: ComposerAttachment) =>
    readyAt.get(key) ?? (state === 'ready' ? at : undefined);
  return {
    text: found.text,
    topicId,
    at,
    images: found.attachments.map((image) => draftImage(image, readySince(image))),
  };
}

/** Two drafts that are stored in one place. */
export const joinRecords = (one: ChatDraft, other: ChatDraft): ChatDraft => ({
  text: joinTexts(one.text, other.text),
  topicId: one.topicId ?? other.topicId,
  at: Math.max(one.at, other.at),
  images: [...one.images, ...other.images],
});

/**
 * Puts a stored draft under what the student did in the same chat before it was read: a text typed meanwhile stays, and
 * a photo shared into the chat meanwhile doesn't cost the text that was waiting there.
 */
export function joinStored(draft: Draft, stored: ChatDraft): void {
  const held = new Set(draft.images.map(({ key }) => key));
  const images: ComposerAttachment[] = [];
  for (const { readyAt, ...image } of stored.images) {
    if (held.has(image.key)) continue;
    images.push(image);
    if (readyAt !== undefined) draft.readyAt.set(image.key, readyAt);
  }
  draft.text ||= stored.text;
  draft.topicId ??= stored.topicId;
  if (images.length > 0) draft.images = [...images, ...draft.images];
}

/** The draft of a chat that has got its thread goes along, behind what the thread's own draft holds. */
export function takeOver(thread: Draft, draft: Draft): void {
  thread.text = draftTextOnOpen(thread.text, draft.text, true);
  if (draft.images.length > 0) thread.images = [...thread.images, ...draft.images];
  for (const [attachment, at] of draft.readyAt) thread.readyAt.set(attachment, at);
  for (const attachment of draft.live) thread.live.add(attachment);
  for (const message of draft.unsent) thread.unsent.add(message);
}
