import { useEffect } from 'react';
import { useRecorderStore } from '@/components/recording/RecorderProvider';
import type { OpenChat } from '@/lib/chat/openChat';

/** Brings the thread up to date whenever something has happened to a lesson that belongs to it. */
export function useLessonsInThread({ history, live, rows, thread }: OpenChat): void {
  const recorder = useRecorderStore();
  useEffect(() => {
    let seen = recorder.get().cardsVersion;
    return recorder.subscribe(() => {
      const { cardsVersion, pending } = recorder.get();
      if (cardsVersion === seen) return;
      seen = cardsVersion;
      const id = thread.id.get();
      const concernsThread =
        rows.get().some(({ recording }) => recording !== undefined) ||
        pending.some(({ origin }) => origin?.conversationId === id);
      // What is being said now is in the thread already, and would be there twice.
      if (id !== null && concernsThread && !live.open.get()) void history.refresh();
    });
  }, [recorder, history, live, rows, thread]);
}
