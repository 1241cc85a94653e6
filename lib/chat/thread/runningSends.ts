import type { Store } from '@/lib/controls/store';
import type { AnswerMode } from './answerModes';
import { type ChatState, changeRow } from './chatState';
import type { ThreadVisit } from './openThread';
import type { ChatRow } from './thread';

/** A message whose answer is on its way. It goes on when its thread is left, and when the whole screen is. */
export interface RunningSend {
  visit: ThreadVisit;
  question: ChatRow;
  mode: AnswerMode;
  reply: Store<ChatRow>;
  /** "undone": the message went back to where the student finds it. */
  end: Store<'answered' | 'undone' | null>;
  /** Why it was undone. */
  failure?: unknown;
  sameAccount: () => boolean;
}

const running = new Set<RunningSend>();

export function noteRunningSend(send: RunningSend): void {
  running.add(send);
  send.end.subscribe(() => running.delete(send));
}

interface JoinedPorts {
  /** The message did not go, and stands in the composer again. */
  onUndone: (failure: unknown, mode: AnswerMode) => void;
  /** It turns out only after the thread was opened: what was read of it may hold the question as well. */
  onLate?: () => void;
}

/** Whoever comes back to a thread in the middle of an answer sees it grow on. */
export function joinRunningSend(chat: ChatState, { onUndone, onLate }: JoinedPorts): void {
  const present = chat.thread.visit();
  const isHere = ({ visit }: RunningSend) =>
    visit.thread === present.thread || (visit.id() !== null && visit.id() === present.id());
  const left = [...running].filter(({ visit, sameAccount }) => !visit.isShown() && sameAccount());
  const send = left.find(isHere);
  if (send) {
    join(chat, send, onUndone);
    return;
  }
  // A question that was asked before its thread was chosen.
  for (const unplaced of left.filter(({ visit }) => visit.id() === null)) {
    const stop = unplaced.visit.thread.id.subscribe(() => {
      stop();
      if (!present.isShown() || !isHere(unplaced)) return;
      join(chat, unplaced, onUndone);
      onLate?.();
    });
  }
}

function join(chat: ChatState, send: RunningSend, onUndone: JoinedPorts['onUndone']): void {
  const question = { ...send.question, id: chat.nextId() };
  const reply = { ...send.reply.get(), id: chat.nextId() };
  chat.rows.set((rows) => [...rows, question, reply]);
  // On the screen that the message was sent from, the send itself keeps the mark.
  const marksBusy = !chat.busy.get();
  if (marksBusy) chat.busy.set(true);

  const stop = send.reply.subscribe(() =>
    changeRow(chat, reply.id, () => ({ ...send.reply.get(), id: reply.id })),
  );
  send.end.subscribe(() => {
    stop();
    if (send.end.get() === 'undone') {
      chat.rows.set((rows) => rows.filter(({ id: row }) => row !== question.id && row !== reply.id));
      if (chat.sameAccount()) onUndone(send.failure, send.mode);
    }
    if (marksBusy) chat.busy.set(false);
  });
}
