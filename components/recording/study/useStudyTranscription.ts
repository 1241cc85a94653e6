import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import type { Recording } from '@/lib/backend/recordings';
import { showAlert } from '@/lib/controls/dialogs';
import { transcribeLesson } from '@/lib/recording/transcript/lessonTranscription';
import { transcribeStarts } from '@/lib/recording/transcript/transcribeStarts';
import { useRecorder } from '../RecorderProvider';
import type { LessonTranscripts } from '../useLessonTranscripts';

/**
 * Makes the transcript of the lesson whose study page this is. Both say whether there is one now, and fail when they
 * can't find out.
 */
export function useStudyTranscription(recording: Recording, { transcripts, ask, show }: LessonTranscripts) {
  const refresh = useRecorder((recorder) => recorder.refresh);

  async function transcribe(): Promise<boolean> {
    if (transcribeStarts.inFlight(recording.id)) return false;
    const sameAccount = noteAccount();
    transcribeStarts.begin(recording.id);
    try {
      // One that has been made elsewhere must not cost the student another transcription.
      if ((await ask()).length > 0) return true;
      const outcome = sameAccount() ? await transcribeLesson(recording) : null;
      if (!outcome) return false;
      if (outcome.transcripts) show({ transcripts: outcome.transcripts, listError: null });
      void refresh();
      if (outcome.failure) showAlert(outcome.failure.title, outcome.failure.message);
      return !outcome.failure;
    } finally {
      transcribeStarts.end(recording.id);
    }
  }

  async function ensureTranscript(): Promise<boolean> {
    if (transcripts && transcripts.length > 0) return true;
    if (!transcribeStarts.inFlight(recording.id)) return transcribe();
    showAlert(t('studypage.still_transcribing'), t('studypage.wait_transcript'));
    return false;
  }

  return { transcribe, ensureTranscript };
}
