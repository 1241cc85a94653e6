import { useCallback, useSyncExternalStore } from 'react';
import {
  type AnswerImageState,
  answerImageState,
  subscribeToAnswerImages,
} from '@/lib/answer/answerImageStore';

/** What has become of a picture. It is looked for when a view first shows it. */
export function useAnswerImage(reference: string): AnswerImageState {
  const subscribe = useCallback(
    (listener: () => void) => subscribeToAnswerImages([reference], listener),
    [reference],
  );
  const get = () => answerImageState(reference);
  return useSyncExternalStore(subscribe, get, get);
}

/** The statuses of several pictures, joined by commas: a text changes only when one of them does. */
export function useAnswerImageStatuses(references: readonly string[]): string {
  const subscribe = useCallback(
    (listener: () => void) => subscribeToAnswerImages(references, listener),
    [references],
  );
  const get = () => references.map((reference) => answerImageState(reference).status).join(',');
  return useSyncExternalStore(subscribe, get, get);
}
