import { noteAccount } from '@/lib/account/activeAccount';
import { listRecordingTranscripts, type Recording, transcribeRecording } from '@/lib/backend/recordings';
import { type PageTranscribeOutcome, runPageTranscribe } from './pageTranscribe';
import { clearTranscribeFailure, noteTranscribeFailure } from './transcribeFailures';
import { transcribeStarts } from './transcribeStarts';

/**
 * Has a lesson written out for its own pages, not for a topic. Every screen sees how far it is, and what goes wrong is
 * remembered with the recording. Null when another student has signed in meanwhile: then there is nothing to show.
 */
export async function transcribeLesson({
  id,
  duration_seconds,
}: Pick<Recording, 'id' | 'duration_seconds'>): Promise<PageTranscribeOutcome | null> {
  const sameAccount = noteAccount();
  transcribeStarts.begin(id);
  const outcome = await runPageTranscribe(
    { transcribe: transcribeRecording, list: listRecordingTranscripts },
    id,
    (done, total) => transcribeStarts.progress(id, done, total),
    duration_seconds,
  );
  const mine = sameAccount();
  if (mine && outcome.failure) noteTranscribeFailure(id, outcome.failure);
  else if (mine) clearTranscribeFailure(id);
  transcribeStarts.end(id);
  return mine ? outcome : null;
}
