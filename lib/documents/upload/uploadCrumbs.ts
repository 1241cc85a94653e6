import { errorText } from '@/lib/controls/errorWords';
import { crumb } from '@/lib/start/crumbs';
import { uriScheme } from './uploadRules';

export const UPLOAD_CRUMB = 'upload';

const REASON_CHARS = 120;

export const uploadCrumb = (action: string, detail?: string): void => crumb(UPLOAD_CRUMB, action, detail);

interface PickedFacts {
  uri: string;
  sizeBytes?: number | null;
  mime?: string | null;
}

/** The scheme alone: where a student's files lie is nobody's business. */
export const pickCrumbDetail = (kind: string, { uri, sizeBytes, mime }: PickedFacts): string =>
  `kind=${kind} uri-scheme=${uriScheme(uri)} size=${sizeBytes ?? '?'} type=${mime ?? '?'}`;

/** A failure in one line, without the addresses and paths that it may name. */
export function crumbReason(error: unknown): string {
  const isError = error instanceof Error;
  const status = (error as { status?: unknown } | null | undefined)?.status;
  const message = errorText(error)
    .replace(/[a-z][a-z0-9+.-]*:\/\/\S*/gi, '<uri>')
    .replace(/\/\S*/g, '<path>')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, REASON_CHARS);
  return `${typeof status === 'number' ? `${status} ` : ''}${isError ? error.name : typeof error}: ${message}`;
}

/** Notes each quarter of an upload once, and hands every report on. */
export function crumbProgress(
  kind: string,
  onProgress?: (sent: number, total: number) => void,
): (sent: number, total: number) => void {
  let noted = -1;
  return (sent, total) => {
    if (Number.isFinite(total) && total > 0) {
      const quarter = Math.floor((Math.min(total, Math.max(0, sent)) / total) * 4);
      if (quarter !== noted) {
        noted = quarter;
        uploadCrumb('upload progress', `kind=${kind} ${quarter * 25}% of ${total}`);
      }
    }
    onProgress?.(sent, total);
  };
}
