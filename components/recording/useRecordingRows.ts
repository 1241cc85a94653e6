import { useMemo } from 'react';
import { useStore } from '@/components/controls/useStore';
import { t } from '@/i18n';
import { parseBackendDate } from '@/i18n/dates';
import type { Recording } from '@/lib/backend/recordings';
import { presentDay } from '@/lib/controls/presentDay';
import { type RecordingRow, recordingRow } from '@/lib/recording/list/recordingRow';
import { mergePendingRows } from '@/lib/recording/list/recordingsList';
import { useRecorder } from './RecorderProvider';
import { useNamedRecordings } from './useNamedRecordings';

export interface RecordingRows {
  /** The backend's recordings and those that wait on the phone; null until there is something to list. */
  list: readonly Recording[] | null;
  /** `busyId` is the recording that is being renamed or deleted. */
  rowOf: (recording: Recording, busyId: number | null) => RecordingRow;
}

export function useRecordingRows(): RecordingRows {
  const rows = useNamedRecordings();
  const pending = useRecorder((recorder) => recorder.pending);
  const uploadProgress = useRecorder((recorder) => recorder.uploadProgress);
  const cellState = useRecorder((recorder) => recorder.cellState);
  const openingId = useRecorder((recorder) => recorder.opening);
  const merged = useMemo(
    () => mergePendingRows(rows ?? [], pending, t('recs.new_recording'), parseBackendDate),
    [rows, pending],
  );
  const today = useStore(presentDay);
  return {
    list: rows || pending.length > 0 ? merged.rows : null,
    rowOf: (recording, busyId) =>
      recordingRow(recording, { upload: merged.upload, uploadProgress, cellState, openingId, busyId }, today),
  };
}
