import type { ComposerAttachment, PickedPhoto } from '@/lib/documents/composerAttachment';
import type { DraftSlot } from '../drafts/draftSlot';

/**
 * One attachment of a draft, for whoever uploads it. It may go at any time: the student removes it, leaves a chat that
 * has no thread, or signs out. Then nothing can be changed any more.
 */
export interface HeldAttachment {
  key: string;
  slot: DraftSlot;
  get(): ComposerAttachment | undefined;
  change(changes: Partial<ComposerAttachment>): void;
  /** Changes what is known of a document; nothing of a photo. */
  changeDocument(changes: Partial<NonNullable<ComposerAttachment['document']>>): void;
}

export function heldAttachment(slot: DraftSlot, key: string): HeldAttachment {
  const get = () => slot.images().find((item) => item.key === key);
  function change(changes: Partial<ComposerAttachment>): void {
    if (!get()) return;
    slot.update((items) => items.map((item) => (item.key === key ? { ...item, ...changes } : item)));
  }
  return {
    key,
    slot,
    get,
    change,
    changeDocument(changes) {
      const document = get()?.document;
      if (document) change({ document: { ...document, ...changes } });
    },
  };
}

/** A photo that is about to be uploaded, as the composer holds it. */
export const photoItem = (key: string, { uri, width, height }: PickedPhoto): ComposerAttachment => ({
  key,
  uri,
  width,
  height,
  state: 'uploading',
  attachmentId: null,
});

export const addToDraft = (slot: DraftSlot, added: readonly ComposerAttachment[]): void =>
  slot.update((items) => [...items, ...added]);

export const removeFromDraft = (slot: DraftSlot, key: string): void =>
  slot.update((items) => items.filter((item) => item.key !== key));
