import type { TexLayout } from './texLayout';
import { isTypeset, typesetStep, typesetTex, typesetterLoaded } from './typesetTex';

// Typesetting takes milliseconds a formula, and many times that on an old phone. Formulas therefore take turns: between
// two turns the thread is free for touches and frames.

/** How long a turn may last before the last step of a formula begins. */
const TURN_MS = 10;

/** Thrown by work with formulas that has to go on in a later turn. No `Error`: its stack would cost more than the step. */
const LATER_TURN = Symbol('later turn');

let turnStart: number | undefined;

/** Counts from here, where other work comes before the first formula. A turn ends with the task in which it began. */
export function beginTurn(): void {
  if (turnStart !== undefined) return;
  turnStart = performance.now();
  setTimeout(() => {
    turnStart = undefined;
  }, 0);
}

/** Whether another step may be done right now. */
function timeLeft(): boolean {
  beginTurn();
  return performance.now() - (turnStart ?? 0) < TURN_MS;
}

/** Like `typesetTex`, within `tryNow` and `whenItsTurnComes`. */
export function typesetInTurn(tex: string, display: boolean): TexLayout | undefined {
  if (!typesetterLoaded.get()) {
    typesetTex(tex, display); // asks for the typesetter
    throw LATER_TURN;
  }
  while (!isTypeset(tex, display)) {
    if (!timeLeft()) throw LATER_TURN;
    typesetStep(tex, display);
  }
  return typesetTex(tex, display);
}

/** Works with formulas as far as there is time. None: it isn't finished, and has to be tried again later. */
export function tryNow<Result>(work: () => Result): { result: Result } | undefined {
  try {
    return { result: work() };
  } catch (error) {
    if (error === LATER_TURN) return undefined;
    throw error;
  }
}

interface Waiting {
  work: () => unknown;
  done: () => void;
}

const waiting = new Set<Waiting>();

function takeTurn(): void {
  for (const next of waiting) {
    if (!tryNow(next.work)) break;
    waiting.delete(next);
    next.done();
  }
  if (waiting.size > 0) setTimeout(takeTurn, 0);
}

/**
 * Goes on with unfinished work, turn by turn, and tells when it can be done at once: typeset formulas are kept. Returns
 * the function that gives it up.
 */
export function whenItsTurnComes(work: () => unknown, done: () => void): () => void {
  const entry = { work, done };
  if (waiting.size === 0) setTimeout(takeTurn, 0);
  waiting.add(entry);
  return () => waiting.delete(entry);
}
