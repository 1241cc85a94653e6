import { DeadlineError, withDeadline } from '@/lib/controls/waiting';
import { textOfReply } from '@/platform/replies';
import { unreachable } from './errors';

/** After so long without a sign of the other side no reply is coming. Phones themselves would wait for ever. */
const SILENCE_MS = 60_000;
/** A long thread takes its time over a weak connection, and nothing tells how much of it has come. */
const TEXT_WAIT_MS = 120_000;

/** Silence is counted in parts, because an app that slept hears nothing and wakes up to overdue timers. */
const SILENCE_PARTS = 4;

const tellLateness = (failure: unknown): never => {
  throw failure instanceof DeadlineError ? unreachable(failure) : failure;
};

/** What takes too long counts as no reply, for whoever waits. The work itself goes on. */
export const answerWithin = <Result>(pending: Promise<Result>, milliseconds: number): Promise<Result> =>
  withDeadline(pending, milliseconds, 'backend').catch(tellLateness);

/** Ends the requests whose replies are being read: a phone has only a few connections for all of them. */
const exchanges = new WeakMap<Response, AbortController>();

/** Waits for a part of an exchange, and hangs up when nothing has come of it for too long. */
function heard<Part>(part: Promise<Part>, silenceMs: number, exchange?: AbortController): Promise<Part> {
  return new Promise((resolve, reject) => {
    let partsLeft = SILENCE_PARTS;
    const timer = setInterval(() => {
      partsLeft -= 1;
      if (partsLeft > 0) return;
      clearInterval(timer);
      reject(new DeadlineError(`backend: silent for ${silenceMs / 1000} s`));
      exchange?.abort();
    }, silenceMs / SILENCE_PARTS);
    part.then(resolve, reject).finally(() => clearInterval(timer));
  });
}

/**
 * Fetches, and says in the app's own terms when no reply came. Browsers make a request wait for an earlier one to the
 * same address, to share its reply; here the earlier one may be another student's, so nothing is shared or kept.
 */
export async function reach(
  address: string,
  request: RequestInit,
  silenceMs = SILENCE_MS,
): Promise<Response> {
  const exchange = new AbortController();
  const { signal } = exchange;
  try {
    const reply = await heard(fetch(address, { cache: 'no-store', ...request, signal }), silenceMs, exchange);
    exchanges.set(reply, exchange);
    return reply;
  } catch (cause) {
    throw unreachable(cause);
  }
}

/** What is read of a reply: its next piece, or all its bytes. Silence counts as no reply. */
export const partOf = <Part>(reply: Response, part: Promise<Part>, silenceMs = SILENCE_MS): Promise<Part> =>
  heard(part, silenceMs, exchanges.get(reply)).catch(tellLateness);

/** The whole text of a reply. A connection that drops in the middle of it counts as no reply. */
export async function textOf(reply: Response): Promise<string> {
  try {
    return await heard(textOfReply(reply), TEXT_WAIT_MS, exchanges.get(reply));
  } catch (cause) {
    throw unreachable(cause);
  }
}
