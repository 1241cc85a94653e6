import { makeOnce } from '../backend/makeOnce';
import {
  createTextResource,
  createUrlResource,
  createYoutubeResource,
  listResources,
  type Resource,
} from '../backend/materials';
import { youtubeIdFromUrl } from './videoLinks';

type Known = readonly Resource[] | null;

const plain = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** Whether a listed note can have this text. Lists may hold no more than its first words. */
function beginsLike(text: string, { content, content_preview: preview }: Resource): boolean {
  if (content != null) return plain(content) === plain(text);
  return plain(text).startsWith(plain((preview ?? '').replace(/(…|\.{3})\s*$/, '')));
}

export const addNoteTo = (topicId: number, title: string, text: string, known: Known) =>
  makeOnce({
    place: `note ${topicId}`,
    content: text,
    send: () => createTextResource(topicId, title, text),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === 'text' && row.title === title && beginsLike(text, row),
  });

/** The backend completes what a student types: "example.org" comes back as "https://example.org/". */
const bareAddress = (address: string | null): string =>
  (address ?? '')
    .replace(/^https?:\/\//i, '')
    .replace(/\/$/, '')
    .toLowerCase();

export function addLinkTo(
  topicId: number,
  kind: 'url' | 'youtube',
  address: string,
  known: Known = null,
): Promise<Resource> {
  const placeOf = (link: string | null) =>
    (kind === 'youtube' ? youtubeIdFromUrl(link) : null) ?? bareAddress(link);
  return makeOnce({
    place: `link ${topicId}`,
    content: address,
    send: () => (kind === 'youtube' ? createYoutubeResource : createUrlResource)(topicId, address),
    list: () => listResources(topicId),
    known,
    fits: (row) => row.kind === kind && placeOf(row.source_meta) === placeOf(address),
  });
}
