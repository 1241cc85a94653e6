import type { ComposerAttachment } from '@/lib/documents/composerAttachment';
import { type DraftKey, isStoredKey } from './draftSlot';

/** An attachment as it outlives the app's run. */
export interface DraftImage
  extends Pick<
    ComposerAttachment,
    'key' | 'uri' | 'width' | 'height' | 'state' | 'attachmentId' | 'thumbUri'
  > {
  /** When it became ready, in milliseconds. The backend keeps unsent attachments for a limited time. */
  readyAt?: number;
  document?: { name: string; resourceId: number | null; triedAt?: number };
}

export interface ChatDraft {
  text: string;
  /** Null until the chat's topic is known. */
  topicId: number | null;
  /** When it last changed, in milliseconds. */
  at: number;
  images: DraftImage[];
}

export type StoredDraft = [key: DraftKey, draft: ChatDraft];

type Fields = Record<string, unknown>;

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null;
const isId = (value: unknown): value is number => Number.isInteger(value) && Number(value) > 0;
const idOrNull = (value: unknown): number | null => (isId(value) ? value : null);
const isText = (value: unknown): value is string => typeof value === 'string';
const isFilledText = (value: unknown): value is string => isText(value) && value !== '';
const isNumber = (value: unknown): value is number => Number.isFinite(value);
const isState = (value: unknown): value is DraftImage['state'] =>
  value === 'uploading' || value === 'failed' || value === 'ready';

/** What is stored of an attachment. The rest describes an upload that ends with the app's run. */
export function draftImage(image: ComposerAttachment, readyAt?: number): DraftImage {
  const { key, uri, width, height, state, attachmentId, thumbUri, document } = image;
  const { name = '', resourceId = null, triedAt } = document ?? {};
  return {
    key,
    uri,
    width,
    height,
    state,
    attachmentId,
    ...(readyAt === undefined ? {} : { readyAt }),
    ...(thumbUri ? { thumbUri } : {}),
    ...(document ? { document: { name, resourceId, ...(triedAt !== undefined && { triedAt }) } } : {}),
  };
}

function parseImage(value: unknown): DraftImage | null {
  if (!isRecord(value)) return null;
  const { key, uri, width, height, state, readyAt, thumbUri, document } = value;
  if (!isFilledText(key) || !isText(uri) || !isNumber(width) || !isNumber(height) || !isState(state))
    return null;
  const attachmentId = idOrNull(value.attachmentId);
  if (state === 'ready' && attachmentId === null) return null;
  const image: DraftImage = { key, uri, width, height, state, attachmentId };
  if (isNumber(readyAt)) image.readyAt = readyAt;
  if (isFilledText(thumbUri)) image.thumbUri = thumbUri;
  if (isRecord(document)) {
    if (!isText(document.name)) return null;
    const { name, resourceId, triedAt } = document;
    image.document = { name, resourceId: idOrNull(resourceId), ...(isNumber(triedAt) && { triedAt }) };
  }
  return image;
}

/** The stored drafts. A damaged one loses only its bad parts. */
export function parseDrafts(text: string | null): StoredDraft[] {
  let stored: unknown;
  try {
    stored = JSON.parse(text ?? '[]');
  } catch {
    return [];
  }
  if (!Array.isArray(stored)) return [];
  const drafts: StoredDraft[] = [];
  for (const pair of stored) {
    if (!Array.isArray(pair) || pair.length !== 2) continue;
    const [key, draft] = pair;
    if (!isStoredKey(key) || !isRecord(draft) || !isText(draft.text)) continue;
    const images = Array.isArray(draft.images)
      ? draft.images.map(parseImage).filter((image) => image !== null)
      : [];
    if (draft.text === '' && images.length === 0) continue;
    const at = isNumber(draft.at) ? draft.at : 0;
    drafts.push([key, { text: draft.text, topicId: idOrNull(draft.topicId), at, images }]);
  }
  return drafts;
}
