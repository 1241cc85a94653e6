import { useEffect, useState } from 'react';
import type { Recording } from '@/lib/backend/recordings';
import { flagSeekSeconds, pagePlayback, playbackExtentSeconds } from '@/lib/recording/lessons/playback';
import { useRecorder } from './RecorderProvider';

/** Plays a lesson from a marked moment, and opens it first when it is closed. */
export function usePlayFrom(recording: Recording | null): (offsetMs: number) => void {
  const openId = useRecorder((recorder) => recorder.openId);
  const openingId = useRecorder((recorder) => recorder.opening);
  const cellState = useRecorder((recorder) => recorder.cellState);
  const player = useRecorder((recorder) => recorder.player);
  const openPlayback = useRecorder((recorder) => recorder.openPlayback);
  /** Played as soon as its lesson is open. */
  const [wanted, setWanted] = useState<{ recordingId: number; offsetMs: number } | null>(null);

  useEffect(() => {
    if (!wanted || !player || !recording || wanted.recordingId !== recording.id || openId !== recording.id) {
      return;
    }
    setWanted(null);
    const length = playbackExtentSeconds(recording.duration_seconds, player.status().durationSeconds);
    if (length <= 0) player.play();
    else {
      player
        .seekTo(flagSeekSeconds(wanted.offsetMs, length))
        .catch(() => {}) // the lesson is heard all the same
        .then(() => player.play());
    }
  }, [wanted, openId, player, recording]);

  return (offsetMs) => {
    if (!recording) return;
    const { state } = pagePlayback(recording, false, openId, openingId, cellState);
    if (state !== 'open' && state !== 'press-to-open') return;
    setWanted({ recordingId: recording.id, offsetMs });
    if (state === 'press-to-open') void openPlayback(recording);
  };
}
