import type { ComponentProps } from 'react';
import { getPracticePlaybackUrl } from '@/lib/backend/practice';
import { getAudioSummaryPlaybackUrl } from '@/lib/backend/recordings';
import { notePracticeDeleted } from '@/lib/study/deletedPractice';
import { PlayPauseButton } from './PlayPauseButton';
import { useSummaryPlayer } from './useSummaryPlayer';

interface SummaryPlayButtonProps
  extends Pick<ComponentProps<typeof PlayPauseButton>, 'fill' | 'ink' | 'chip'> {
  /** The lesson whose summary plays. */
  recordingId?: number;
  /** A summary that was made for a topic, instead of a lesson's. */
  practiceId?: number;
}

/** Plays a spoken summary in passing. */
export function SummaryPlayButton({ recordingId, practiceId, ...look }: SummaryPlayButtonProps) {
  const source =
    practiceId !== undefined
      ? `practice ${practiceId}`
      : recordingId !== undefined
        ? `lesson ${recordingId}`
        : null;
  const find = () =>
    practiceId !== undefined
      ? getPracticePlaybackUrl(practiceId)
      : getAudioSummaryPlaybackUrl(recordingId ?? 0);
  const { status, ready, toggle } = useSummaryPlayer(source, find, () => {
    if (practiceId !== undefined) notePracticeDeleted(practiceId);
  });
  return <PlayPauseButton playing={status?.playing ?? false} ready={ready} onPress={toggle} {...look} />;
}
