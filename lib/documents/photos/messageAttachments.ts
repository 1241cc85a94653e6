import { t } from '@/i18n';
import type { DocumentKind } from '@/lib/backend/materials';
import type { MessageAttachment } from '@/lib/backend/threads';
import { kindOfMime } from '../documentKinds';

/** A photo or document of a message in the thread. */
export interface MessageImage {
  key: string;
  /** The local file, while this phone has it. */
  uri?: string;
  /** A small local picture. */
  thumbUri?: string;
  /** The backend's id. */
  attachmentId?: number;
  /** In pixels; 0 for documents. */
  width: number;
  height: number;
  /** Only documents have it. */
  document?: {
    name: string;
    kind?: DocumentKind;
    /** The material of the topic that the document has become. */
    resourceId?: number;
  };
}

type NamedMime = Pick<MessageAttachment, 'mime' | 'name'>;

export const attachmentDocumentKind = ({ mime }: NamedMime): DocumentKind | null => kindOfMime(mime);

/** Null for a photo. */
export function attachmentDocumentName(attachment: NamedMime): string | null {
  if (attachmentDocumentKind(attachment) === null) return null;
  return attachment.name?.trim() || t('images.document');
}

/** An attachment as the backend lists it with its message. */
export function attachmentOfHistory(attachment: MessageAttachment): MessageImage {
  const { id, width, height } = attachment;
  const kind = attachmentDocumentKind(attachment);
  const name = attachmentDocumentName(attachment);
  return {
    key: `a${id}`,
    attachmentId: id,
    width,
    height,
    ...(kind !== null && name !== null && { document: { name, kind } }),
  };
}
