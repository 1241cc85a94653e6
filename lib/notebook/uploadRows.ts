import { t } from '@/i18n';
import type { LocalUpload } from '@/lib/documents/upload/localUploads';
import { uploadingLabel } from '@/lib/documents/upload/uploadRules';
import type { DocumentKind, Resource } from '../backend/materials';
import { dayLabel } from './dayLabel';
import { kindWord, resourceMeta } from './materials';
import { metaLine } from './metaLine';

/** "PDF · Uploading 40%", and once it has arrived "PDF · Today". */
export const localUploadMeta = (
  { kind, sent, total, done }: Pick<LocalUpload, 'sent' | 'total' | 'done'> & { kind?: DocumentKind },
  now: Date = new Date(),
): string => metaLine(kindWord(kind ?? 'pdf'), done ? dayLabel(now, now) : uploadingLabel(sent, total));

/** How far the upload's bar is filled; null when it needs none any more. */
export function uploadBarPercent({ sent, total, done }: Pick<LocalUpload, 'sent' | 'total' | 'done'>) {
  if (done) return null;
  return total > 0 ? Math.min(100, Math.max(0, Math.round((sent / total) * 100))) : 0;
}

/** A file that has arrived, as a material that can be opened before the backend lists it. */
export function localMaterial(
  { kind = 'pdf', title, total }: Pick<LocalUpload, 'title' | 'total'> & { kind?: DocumentKind },
  resourceId: number,
  topicId: number,
  now: Date = new Date(),
): Resource {
  const time = now.toISOString();
  return {
    id: resourceId,
    topic_id: topicId,
    kind,
    title,
    created_at: time,
    updated_at: time,
    source_meta: null,
    content_preview: '',
    file: {
      status: 'processing',
      failure_code: null,
      page_count: null,
      size_bytes: total > 0 ? total : null,
      updated_at: time,
    },
  };
}

export interface ChipLine {
  text: string;
  busy: boolean;
  failed: boolean;
}

/** The line under a document that goes with a message. */
export function documentChipLine(
  progress: { sent: number; total: number } | null,
  resource: Resource | null,
  now: Date,
): ChipLine {
  if (resource && resource.file?.status !== 'uploading') {
    return { text: resourceMeta(resource, now), busy: false, failed: resource.file?.status === 'failed' };
  }
  const text = progress ? uploadingLabel(progress.sent, progress.total) : t('doc.uploading');
  return { text, busy: true, failed: false };
}
