import { useMemo } from 'react';
import { useStore } from '@/components/controls/useStore';
import { chipsDismissedFor } from '@/lib/chat/composer/composerBar';
import type { ChatRow } from '@/lib/chat/thread/thread';
import { useChat } from '../ChatContext';

/** Something about the thread's rows. Redraws only when the answer changes, not while a row grows. `ask` is a constant. */
function useOfRows(ask: (rows: readonly ChatRow[]) => boolean): boolean {
  const { rows } = useChat();
  return useStore(useMemo(() => ({ subscribe: rows.subscribe, get: () => ask(rows.get()) }), [rows, ask]));
}

/**
 * Whether the tutor has answered in the thread. One that is being read counts as answered, as nearly all are: the composer
 * would change twice otherwise.
 */
export function useHasAnswer(): boolean {
  const loading = useStore(useChat().history.loading);
  return useOfRows(chipsDismissedFor) || loading;
}
