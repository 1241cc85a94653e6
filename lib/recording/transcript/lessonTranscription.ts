import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { onePerId } from '@/lib/account/onePerId';
import { listRecordingTranscripts, type Recording, transcribeOnce } from '@/lib/backend/recordings';
import { showAlert } from '@/lib/controls/dialogs';
import { type PageTranscribeOutcome, runPageTranscribe } from './pageTranscribe';
import { clearTranscribeFailure, noteTranscribeFailure } from './transcribeFailures';
import { transcribeStarts } from './transcribeStarts';

type WrittenLesson = Pick<Recording, 'id' | 'duration_seconds'>;

/**
 * Has a lesson written out for its own pages, not for a topic. Every screen sees how far it is, and what goes wrong is
 * remembered with the recording. Null when another student has signed in meanwhile: then there is nothing to show.
 */
export async function transcribeLesson({
  id,
  duration_seconds,
}: WrittenLesson): Promise<PageTranscribeOutcome | null> {
  const sameAccount = noteAccount();
  transcribeStarts.begin(id);
  const outcome = await runPageTranscribe(
    { transcribe: transcribeOnce, list: listRecordingTranscripts },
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

export const tellStillTranscribing = () =>
  showAlert(t('studypage.still_transcribing'), t('studypage.wait_transcript'));

/**
 * Has a lesson written out unless it is already. Whoever asks while its transcripts are still being looked for waits along,
 * and is told of a failure once. Null as above, and when somebody else has begun meanwhile. Fails when nobody can say
 * whether there is a transcript.
 */
export const ensureTranscribed = onePerId(
  async (lesson: WrittenLesson): Promise<PageTranscribeOutcome | null> => {
    const sameAccount = noteAccount();
    // One that has been made elsewhere must not cost the student another transcription.
    const transcripts = await listRecordingTranscripts(lesson.id);
    if (!sameAccount()) return null;
    if (transcripts.length > 0) return { stage: 'listed', transcripts, failure: null };
    if (transcribeStarts.inFlight(lesson.id)) {
      tellStillTranscribing();
      return null;
    }
    const outcome = await transcribeLesson(lesson);
    if (outcome?.failure) showAlert(outcome.failure.title, outcome.failure.message);
    return outcome;
  },
);
