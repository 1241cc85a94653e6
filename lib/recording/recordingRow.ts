import { t } from '@/i18n';
import { parseBackendDate } from '@/i18n/dates';
import type { Recording } from '../backend/recordings';
import { queuedRowMeta, rowMeta } from './lessonWords';
import { canOpenPlayback, type RecorderCellState } from './recorderCell';
import { type RecordingDoors, recordingRowDoors } from './recordingRowMenu';
import type { RowUpload } from './recordingsList';
import { progressFraction, type UploadProgress } from './uploadProgress';

/** What the rows of the list have to go by. */
export interface RecordingRowsState {
  upload: ReadonlyMap<number, RowUpload>;
  uploadProgress: ReadonlyMap<number, UploadProgress>;
  cellState: RecorderCellState;
  /** The lesson whose sound is being looked for. */
  openingId: number | null;
  /** The one that is being renamed or deleted. */
  busyId: number | null;
}

/** A recording as its row shows it, and what can be done with it. */
export interface RecordingRow {
  /** It waits for its upload. */
  upload: RowUpload | null;
  doors: RecordingDoors;
  busy: boolean;
  /** What a touch does; null when it does nothing. */
  tap: 'upload' | 'explain' | 'open' | null;
  label: string;
  meta: string;
  /** Of its upload, from 0 to 1; null when there is nothing to tell. */
  progress: number | null;
}

function tapLabel(tap: RecordingRow['tap'], upload: RowUpload | null, title: string): string {
  if (tap === 'upload')
    return t(upload?.state === 'failed' ? 'recs.retry_upload' : 'recs.upload_send_now', { title });
  return t(tap === 'explain' ? 'recs.why_not_saved' : 'recs.open_row', { title });
}

export function recordingRow(recording: Recording, rows: RecordingRowsState, now: Date): RecordingRow {
  const { id, title, status } = recording;
  const { cellState, openingId, busyId } = rows;
  const upload = rows.upload.get(id) ?? null;
  const sending = upload?.state === 'uploading' ? (rows.uploadProgress.get(upload.localId) ?? null) : null;
  const createdAt = parseBackendDate(recording.created_at);
  const playing = canOpenPlayback(cellState);
  const pending = id === busyId;
  const busy = pending || id === openingId;

  const doors = upload
    ? { playable: playing && !pending, menu: false, longPress: false }
    : recordingRowDoors({
        status,
        cellState,
        busy: pending,
        recording: !playing,
        loading: id === openingId,
        pending,
      });
  let tap: RecordingRow['tap'] = null;
  if (!busy) {
    if (upload && upload.state !== 'uploading') tap = 'upload';
    else if (!upload && status === 'failed') tap = 'explain';
    else if (doors.playable) tap = 'open';
  }
  return {
    upload,
    doors,
    busy,
    tap,
    label: tapLabel(tap, upload, title),
    meta: upload
      ? queuedRowMeta(recording, upload, createdAt, now, sending)
      : rowMeta(recording, createdAt, now),
    progress: progressFraction(sending),
  };
}
