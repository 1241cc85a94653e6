import { useMemo } from 'react';
import { useStore } from '@/components/controls/useStore';
import { chipsDismissedFor } from '@/lib/chat/composerBar';
import { useChat } from '../ChatContext';

/** Whether the tutor has answered in the thread. Doesn't redraw while an answer grows. */
export function useHasAnswer(): boolean {
  const { rows } = useChat();
  return useStore(
    useMemo(() => ({ subscribe: rows.subscribe, get: () => chipsDismissedFor(rows.get()) }), [rows]),
  );
}
