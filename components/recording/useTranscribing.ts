import { useEffect, useRef, useSyncExternalStore } from 'react';
import {
  getTranscribeFailure,
  hydrateTranscribeFailures,
  subscribeTranscribeFailures,
  transcribeFailuresReady,
} from '@/lib/recording/transcript/transcribeFailures';
import { transcribeStarts } from '@/lib/recording/transcript/transcribeStarts';

/** Whether a lesson is being transcribed, by whatever screen, and what became of the last attempt. */
export function useTranscribing(recordingId: number) {
  useEffect(() => void hydrateTranscribeFailures(), []);
  return {
    flying: useSyncExternalStore(transcribeStarts.subscribe, () => transcribeStarts.inFlight(recordingId)),
    progress: useSyncExternalStore(transcribeStarts.subscribe, () =>
      transcribeStarts.progressOf(recordingId),
    ),
    /** Of the last attempt, unless another one has succeeded since. */
    failure: useSyncExternalStore(subscribeTranscribeFailures, () => getTranscribeFailure(recordingId)),
    /** The failures of earlier days have been read. */
    failuresKnown: useSyncExternalStore(subscribeTranscribeFailures, transcribeFailuresReady),
  };
}

/** Looks for the transcript when a transcription that the page has seen is over, whoever began it. */
export function useTranscribed(flying: boolean, look: () => void): void {
  const flew = useRef(flying);
  useEffect(() => {
    if (flew.current && !flying) look();
    flew.current = flying;
  }, [flying, look]);
}
