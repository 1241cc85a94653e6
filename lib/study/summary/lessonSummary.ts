import { isUnreachable } from '@/lib/backend/errors';
import { type AudioSummary, getAudioSummary } from '@/lib/backend/recordings';
import { isWorking, POLL_MS } from '@/lib/recording/study/summaryRules';

/**
 * Reads a lesson's spoken summary, and again while it is being made. `onRead` gets null when the lesson has none, and
 * undefined when the backend refuses to tell. Returns the function that ends it.
 */
export function followLessonSummary(
  recordingId: number,
  onRead: (summary: AudioSummary | null | undefined) => void,
): () => void {
  let wanted = true;
  let timer: ReturnType<typeof setTimeout>;
  async function read(): Promise<void> {
    let again = false;
    try {
      const summary = await getAudioSummary(recordingId);
      if (wanted) onRead(summary);
      again = isWorking(summary);
    } catch (failure) {
      // Not known is not none: the next look may find it.
      again = isUnreachable(failure);
      if (wanted && !again) onRead(undefined);
    }
    if (wanted && again) timer = setTimeout(read, POLL_MS);
  }
  void read();
  return () => {
    wanted = false;
    clearTimeout(timer);
  };
}
