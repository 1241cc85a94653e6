import type { AuthorisedSource } from '@/platform/authorisedPictures';
import { settings } from '@/platform/settings';
import type { Resource } from '../backend/materials';
import type { Topic } from '../backend/topics';

/** The picture at the side of a topic's card. */
export type TopicImage = { kind: 'thumbnail'; videoId: string } | { kind: 'icon'; source: AuthorisedSource };

const iconUrl = (apiBase: string, topicId: number, materialId: number): string =>
  `${apiBase}/topics/${topicId}/resources/${materialId}/icon`;

/**
 * A token with which this very picture could not be loaded is not tried again: the card shows its fallback until there
 * is a new one.
 */
function sourceOf(
  uri: string | null,
  token: string | null,
  staleToken: string | null,
): AuthorisedSource | null {
  if (uri === null || !token || token === staleToken) return null;
  return { uri, headers: { Authorization: `Bearer ${token}` } };
}

export const topicIconUrl = (
  apiBase: string,
  topic: Pick<Topic, 'id' | 'icon_resource_id'>,
): string | null =>
  apiBase && topic.icon_resource_id != null ? iconUrl(apiBase, topic.id, topic.icon_resource_id) : null;

export const topicIconSource = (
  apiBase: string,
  topic: Pick<Topic, 'id' | 'icon_resource_id'>,
  token: string | null,
  staleToken: string | null,
): AuthorisedSource | null => sourceOf(topicIconUrl(apiBase, topic), token, staleToken);

/** A still of the topic's video, or its icon when there is none or it could not be loaded. */
export function topicCardImage(
  apiBase: string,
  topic: Pick<Topic, 'id' | 'icon_resource_id' | 'preview_youtube_id'>,
  token: string | null,
  staleToken: string | null,
  thumbnailFailed: boolean,
): TopicImage | null {
  if (topic.preview_youtube_id && !thumbnailFailed) {
    return { kind: 'thumbnail', videoId: topic.preview_youtube_id };
  }
  const source = topicIconSource(apiBase, topic, token, staleToken);
  return source && { kind: 'icon', source };
}

export const videoStill = (videoId: string): string =>
  `${settings.videoStills}/${encodeURIComponent(videoId)}/hqdefault.jpg`;

/** The icon of the site that a link material leads to. */
export function materialIconSource(
  apiBase: string,
  resource: Pick<Resource, 'kind' | 'has_icon' | 'topic_id'> & { id?: number | null },
  token: string | null,
  staleToken: string | null,
): AuthorisedSource | null {
  const { id, topic_id, kind, has_icon } = resource;
  const held = apiBase !== '' && kind === 'url' && has_icon === true && id != null;
  return sourceOf(held ? iconUrl(apiBase, topic_id, id) : null, token, staleToken);
}
