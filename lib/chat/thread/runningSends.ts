import { createStore, type Readable, type Store } from '@/lib/controls/store';
import type { AnswerMode } from './answerModes';
import type { OpenThread, ThreadVisit } from './openThread';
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

/** Something that the tutor works on in a thread. */
type Work = Pick<RunningSend, 'visit' | 'sameAccount'>;

/** In the order in which the student asked. */
const running = createStore<readonly Work[]>([]);

/** Nothing else is sent in a thread meanwhile, until the function that this returns is called. */
export function holdThread(work: Work): () => void {
  running.set((others) => [...others, work]);
  // A new chat that gets its thread may be open on another screen by then.
  const stop = work.visit.thread.id.subscribe(() => running.set((all) => [...all]));
  return () => {
    stop();
    running.set((all) => all.filter((other) => other !== work));
  };
}

export function noteRunningSend(send: RunningSend): void {
  send.end.subscribe(holdThread(send));
}

export const runningSends = (): RunningSend[] =>
  running.get().filter((work): work is RunningSend => 'question' in work);

/** Whether something runs in the thread that is shown, whichever screen it was asked on. */
export const isIn = ({ visit, sameAccount }: Work, shown: ThreadVisit): boolean =>
  sameAccount() && (visit.thread === shown.thread || (visit.id() !== null && visit.id() === shown.id()));

/** Whether the tutor works on something in the thread that is shown. */
export function busyIn(thread: Pick<OpenThread, 'id' | 'visits'>): Readable<boolean> {
  const get = () => running.get().some((work) => isIn(work, thread.visits.get()));
  return {
    get,
    subscribe(listener) {
      let told = get();
      const look = () => {
        const now = get();
        if (now === told) return;
        told = now;
        listener();
      };
      const stops = [running, thread.id, thread.visits].map((store) => store.subscribe(look));
      return () => {
        for (const stop of stops) stop();
      };
    },
  };
}
