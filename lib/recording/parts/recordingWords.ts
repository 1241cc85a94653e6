import { type CatalogueKey, t } from '@/i18n';
import type { Recording } from '@/lib/backend/recordings';

/** Characters as the student counts them: an emoji is one. */
export const lengthInCharacters = (text: string): number => [...text].length;

/** Missing, unreadable and negative times count as none. */
export const wholeSeconds = (seconds: number | null | undefined): number =>
  typeof seconds === 'number' && Number.isFinite(seconds) && seconds > 0 ? Math.floor(seconds) : 0;

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** "5:09", from one hour on "1:02:03" */
export function formatDuration(seconds: number | null | undefined): string {
  const total = wholeSeconds(seconds);
  const hours = Math.floor(total / 3600);
  const minutes = Math.floor(total / 60) % 60;
  const rest = twoDigits(total % 60);
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}

export const recordingDurationLabel = ({
  duration_seconds,
}: Pick<Recording, 'duration_seconds'>): string | null =>
  duration_seconds == null ? null : formatDuration(duration_seconds);

export const flagTimeLabel = (offsetMs: number): string => formatDuration(offsetMs / 1000);

const STATUS_LABELS: Readonly<Record<string, CatalogueKey>> = {
  uploading: 'rec.status_uploading',
  processing: 'rec.status_processing',
  failed: 'rec.status_failed',
};

/** Null for a recording that is ready: there is nothing to say about it. */
export function recordingStatusLabel({ status }: { status: string }): string | null {
  if (status === 'ready') return null;
  // A newer backend may send a status that this version has no words for.
  return Object.hasOwn(STATUS_LABELS, status) ? t(STATUS_LABELS[status] as CatalogueKey) : status;
}

/** By the backend's failure code. */
export const RECORDING_FAILURE_MESSAGES: Readonly<Record<string, CatalogueKey>> = {
  absent: 'rec.fail_absent',
  empty: 'rec.fail_empty',
  wrong_type: 'rec.fail_wrong_type',
};

/** Why a recording could not be kept. */
export function recordingFailureMessage(code: unknown): string {
  const known = typeof code === 'string' && Object.hasOwn(RECORDING_FAILURE_MESSAGES, code);
  return t(known ? (RECORDING_FAILURE_MESSAGES[code] as CatalogueKey) : 'rec.fail_unknown');
}
