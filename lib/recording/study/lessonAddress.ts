import type { Recording } from '@/lib/backend/recordings';

/** The recording that a page's address names; null when it names none. */
export function recordingIdFrom(value: unknown): number | null {
  const id = typeof value === 'string' && value.trim() !== '' ? Number(value) : 0;
  return Number.isSafeInteger(id) && id > 0 ? id : null;
}

export const transcriptHref = ({ id }: Pick<Recording, 'id'>): `/transcript?${string}` =>
  `/transcript?recordingId=${id}`;
