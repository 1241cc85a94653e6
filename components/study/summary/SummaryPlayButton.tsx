import { type ComponentProps, useEffect } from 'react';
import { getPracticePlaybackUrl } from '@/lib/backend/practice';
import { getAudioSummaryPlaybackUrl } from '@/lib/backend/recordings';
import { PlayPauseButton } from './PlayPauseButton';
import { useSummaryPlayer } from './useSummaryPlayer';

interface SummaryPlayButtonProps
  extends Pick<ComponentProps<typeof PlayPauseButton>, 'fill' | 'ink' | 'chip'> {
  /** The lesson whose summary plays. */
  recordingId?: number;
  /** A summary that was made for a topic, instead of a lesson's. */
  practiceId?: number;
  /** There is no such summary any more. */
  onGone?: () => void;
  /** The sound was found: the function plays it. */
  onReady?: (play: () => void) => void;
}

/** Plays a spoken summary in passing. */
export function SummaryPlayButton({
  recordingId,
  practiceId,
  onGone,
  onReady,
  ...look
}: SummaryPlayButtonProps) {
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
  const { status, ready, toggle } = useSummaryPlayer(source, find, onGone);
  // biome-ignore lint/correctness/useExhaustiveDependencies: told once for every sound
  useEffect(() => {
    if (ready) onReady?.(toggle);
  }, [ready]);
  return <PlayPauseButton playing={status?.playing ?? false} ready={ready} onPress={toggle} {...look} />;
}
