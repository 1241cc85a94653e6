import { mayAnswerLater } from '@/lib/backend/errors';
import type { SummaryLength } from '@/lib/backend/practice';
import { type AudioSummary, createAudioSummary, getAudioSummary } from '@/lib/backend/recordings';
import { createStore } from '@/lib/controls/store';
import { isWorking, POLL_MS } from '@/lib/recording/study/summaryRules';

/** A summary that was asked for: the backend has yet to answer, has agreed, or may have made it without a word. */
export type SummaryStart = 'asked' | 'agreed' | 'unknown';

/** By lesson, until a later reading tells what became of it. Nobody is charged for a second one meanwhile. */
export const summaryStarts = createStore<ReadonlyMap<number, SummaryStart>>(new Map());

function noteStart(recordingId: number, start: SummaryStart | null): void {
  summaryStarts.set((present) => {
    const next = new Map(present);
    if (start) next.set(recordingId, start);
    else next.delete(recordingId);
    return next;
  });
}

/** Has a lesson's spoken summary made. With `replace` it takes the place of the present one. */
export async function startLessonSummary(
  recordingId: number,
  length: SummaryLength,
  replace: boolean,
): Promise<void> {
  noteStart(recordingId, 'asked');
  try {
    await createAudioSummary(recordingId, length, replace);
    noteStart(recordingId, 'agreed');
  } catch (failure) {
    noteStart(recordingId, mayAnswerLater(failure) ? 'unknown' : null);
    throw failure;
  }
}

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
  const startOf = () => summaryStarts.get().get(recordingId);
  const readLater = () => {
    if (wanted) timer = setTimeout(read, POLL_MS);
  };

  async function read(): Promise<void> {
    const start = startOf();
    let summary: AudioSummary | null | undefined;
    try {
      summary = await getAudioSummary(recordingId);
    } catch (failure) {
      // Not known is not none: the next look may find it.
      if (mayAnswerLater(failure)) return readLater();
    }
    if (!wanted) return;
    onRead(summary);
    // What was read before the backend agreed is older than the new summary.
    if (start && start !== 'asked' && start === startOf()) noteStart(recordingId, null);
    if (startOf() || isWorking(summary ?? null)) readLater();
  }

  void read();
  return () => {
    wanted = false;
    clearTimeout(timer);
  };
}
