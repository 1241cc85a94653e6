import { useEffect, useSyncExternalStore } from 'react';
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
