import { findMarkers } from '@/lib/answer/blocks/answerBlocks';
import { type CardSet, parseCards } from '@/lib/answer/blocks/flashcards';
import { parseQuiz, type Quiz } from '@/lib/answer/blocks/quizzes';

export type ReplyFile = { kind: 'quiz'; quiz: Quiz } | { kind: 'cards'; set: CardSet };

/** What can be done with an answer. */
export interface ReplyActions {
  /** There is text to copy, to hear and to export. */
  copy: boolean;
  redo: boolean;
  /** What can be exported by itself, in the order of the text. */
  files: ReplyFile[];
}

function fileOf(kind: string, body: string): ReplyFile[] {
  if (kind === 'quiz') {
    const quiz = parseQuiz(body);
    return quiz ? [{ kind, quiz }] : [];
  }
  const set = parseCards(body);
  return set ? [{ kind: 'cards', set }] : [];
}

export function replyActions(answer: string): ReplyActions {
  const blocks = findMarkers(answer).filter(({ kind }) => kind === 'quiz' || kind === 'cards');
  if (blocks.length === 0) return { copy: true, redo: true, files: [] };
  let done = 0;
  let text = '';
  for (const { start, end } of blocks) {
    text += answer.slice(done, start);
    done = end;
  }
  text += answer.slice(done);
  return {
    copy: text.trim() !== '',
    redo: false,
    files: blocks.flatMap(({ kind, body }) => fileOf(kind, body)),
  };
}
