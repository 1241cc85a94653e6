import { t } from '@/i18n';
import { parseBackendDate } from '@/i18n/dates';
import type { Topic } from '../backend/topics';

/** The letter in the account's avatar; null when there is none. */
export function avatarInitial(email: unknown): string | null {
  // By code points: half an emoji would be drawn as a box.
  const [first] = typeof email === 'string' ? email.trim() : '';
  return first?.toUpperCase() ?? null;
}

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** "05/03/24": day, month and year. Empty for a text that is no date. */
export function formatShortDate(text: string): string {
  const date = parseBackendDate(text);
  if (Number.isNaN(date.getTime())) return '';
  return [date.getDate(), date.getMonth() + 1, date.getFullYear() % 100].map(twoDigits).join('/');
}

export const resourceLabel = (count: number): string =>
  count > 0 ? t('topics.resource_count', { count }) : t('topics.no_resources');

/** The second line of a topic's row: "05/03/24 · 2 resources". */
export const topicRowSubtext = (topic: {
  updated_at: Topic['updated_at'];
  resource_count?: Topic['resource_count'];
}): string =>
  [formatShortDate(topic.updated_at), resourceLabel(topic.resource_count ?? 0)]
    .filter((part) => part !== '')
    .join(' · ');
