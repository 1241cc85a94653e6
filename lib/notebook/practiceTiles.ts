import { type CatalogueKey, t } from '@/i18n';
import type { Conversation } from '../backend/threads';
import { type PracticeEntry, type PracticeKind, practiceKindOf } from './practice';

/** What practice can be made from: materials, lessons, and chats in which something was said. */
export const practiceSourceCount = (
  materialCount: number,
  conversations: readonly Pick<Conversation, 'message_count'>[],
): number => materialCount + conversations.filter(({ message_count }) => message_count > 0).length;

export function practiceKindCounts(entries: readonly PracticeEntry[]): Record<PracticeKind, number> {
  const counts = { flashcards: 0, quiz: 0, audio: 0, map: 0 };
  for (const entry of entries) {
    const kind = practiceKindOf(entry);
    if (kind) counts[kind] += 1;
  }
  return counts;
}

export type PracticeTileState = 'ready' | 'disabled';

/** Without any source there is nothing to make practice from. */
export const practiceTileState = (sourceCount: number): PracticeTileState =>
  sourceCount === 0 ? 'disabled' : 'ready';

const COUNT_WORDS: Readonly<Record<PracticeKind, CatalogueKey>> = {
  flashcards: 'notebook.n_sets',
  quiz: 'notebook.n_quizzes',
  audio: 'notebook.n_summaries',
  map: 'notebook.n_maps',
};

export function practiceTileLine(kind: PracticeKind, count: number, state: PracticeTileState): string {
  if (count > 0) return t(COUNT_WORDS[kind], { count });
  return t(state === 'disabled' ? 'notebook.tile_needs' : 'notebook.tile_create');
}
