import { createHash } from 'node:crypto';
import { babble, secondsOf, wav } from './babble';
import type { Call, Calls } from './calls';
import { fieldsOf, filledTextOf, recordAt } from './requestFields';
import { downloadAddress } from './signedFiles';
import { liveThreads } from './topics';

/** Quolo's own voice, one sentence at a time. Each sentence is made once. */
export const voiceCalls: Calls = {
  'POST /messages/:messageId/voice': (call) => {
    const messages = liveThreads(call.student).flatMap((thread) => thread.messages);
    recordAt(messages, call, 'messageId', 'Message');
    return clip(call);
  },
  'POST /practice/:itemId/voice': (call) => {
    recordAt(call.student.practice, call, 'itemId', 'Item');
    return clip(call);
  },
};

function clip({ service, body }: Call) {
  const text = filledTextOf(fieldsOf(body), 'text', 1000);
  const key = `voice-${createHash('sha256').update(text).digest('hex').slice(0, 32)}`;
  const { shelf } = service.store;
  const cached = shelf.size(key) !== null;
  if (!cached) shelf.put(key, wav(babble(text)));
  return {
    url: downloadAddress(service, key, 'sentence.wav', 'audio/wav'),
    seconds: secondsOf(text),
    cached,
  };
}
