import { CARDS_UNTITLED } from '@/lib/answer/blocks/flashcards';
import { QUIZ_UNTITLED } from '@/lib/answer/blocks/quizzes';
import { SUMMARY_BUTTON_LABEL } from '@/lib/recording/study/summaryRules';
import type { PracticeItem } from '../backend/practice';
import type { AudioSummary } from '../backend/recordings';
import { itemKind, madeEntry, type PracticeEntry, sortPractice } from './practice';
import type { PracticeRow } from './practiceInChats';

/** A row of the practice list with what it stands for. */
export type ListedPractice = { entry: PracticeEntry; createdAt: string | undefined } & (
  | { source: 'chat'; row: PracticeRow }
  | { source: 'audio'; summary: AudioSummary }
  | { source: 'made'; item: PracticeItem }
);

function entryOfRow(row: PracticeRow): PracticeEntry {
  const { key, createdAt } = row;
  return row.kind === 'cards'
    ? { key, createdAt, kind: 'cards', title: row.set.title ?? CARDS_UNTITLED(), count: row.set.cards.length }
    : {
        key,
        createdAt,
        kind: 'quiz',
        title: row.quiz.title ?? QUIZ_UNTITLED(),
        count: row.quiz.questions.length,
      };
}

const entryOfSummary = (summary: AudioSummary): PracticeEntry => ({
  key: `a${summary.id}`,
  createdAt: summary.created_at,
  kind: 'audio',
  title: SUMMARY_BUTTON_LABEL(),
  summary,
});

/** Everything that a student can practise with in a topic, newest first. */
export function practiceList(
  rows: readonly PracticeRow[],
  summaries: readonly AudioSummary[],
  items: readonly PracticeItem[],
): ListedPractice[] {
  const untitled = { quiz: QUIZ_UNTITLED(), cards: CARDS_UNTITLED() };
  const listed = (entry: PracticeEntry) => ({ entry, createdAt: entry.createdAt });
  return sortPractice<ListedPractice>([
    ...rows.map((row) => ({ ...listed(entryOfRow(row)), source: 'chat' as const, row })),
    ...summaries.map((summary) => ({
      ...listed(entryOfSummary(summary)),
      source: 'audio' as const,
      summary,
    })),
    ...items
      .filter((item) => itemKind(item) !== null)
      .map((item) => ({ ...listed(madeEntry(item, untitled)), source: 'made' as const, item })),
  ]);
}
