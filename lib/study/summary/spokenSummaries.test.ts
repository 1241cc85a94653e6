import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { json, noConnection, scriptServices, storeSession, tokenOf } from '@/lib/backend/scriptedServices';
import { createOpenThread } from '@/lib/chat/thread/openThread';
import { listenTo, spoken, wishIn } from './spokenSummaries';

const LIST = 'GET /topics/7/practice?maps=true';
const MAKE = 'POST /topics/7/practice';
const services = scriptServices();
const summary = (id: number, chat: number) => ({
  id,
  kind: 'audio',
  status: 'ready',
  sources: [{ kind: 'chat', id: chat }],
});
const made = () => services.seen.filter(({ call }) => call === MAKE).map(({ body }) => body.sources);
const nothing = spoken.get();
const enter = (chat: number) => createOpenThread(chat).visit();

beforeEach(() => {
  vi.useFakeTimers();
  spoken.set(nothing);
  storeSession(tokenOf('ada'), 'refresh', 'ada');
  services.answers = {
    [LIST]: () => json({ items: [summary(1, 71)] }),
    [MAKE]: () => json({ item: { ...summary(2, 72), status: 'writing' } }),
    'GET /topics/7/resources': () => json([{ id: 4, kind: 'text', title: 'Notes', file: null }]),
  };
});
afterEach(() => void vi.useRealTimers());

/** Presses before anything of the topic is known. The chat takes a minute to be read. */
async function press(chat: number): Promise<number | undefined> {
  const chatWritten = () => new Promise<boolean>((resolve) => setTimeout(() => resolve(true), 60_000));
  const item = listenTo({ topicId: 7, visit: enter(chat), chatWritten, attached: [], outdated: null });
  await vi.advanceTimersByTimeAsync(59_000);
  // The student has left the chat and is back: its summary is still on its way.
  expect([wishIn(spoken.get(), enter(chat))?.itemId, made()]).toEqual([null, []]);
  await vi.advanceTimersByTimeAsync(10_000);
  return (await item)?.id;
}

test('an early press gets the summary that is there, also when the list is read at the second try', async () => {
  const answer = services.answers[LIST];
  services.answers[LIST] = () => {
    services.answers[LIST] = answer ?? noConnection;
    return json({ detail: 'Busy.' }, 503);
  };
  expect([await press(71), made()]).toEqual([1, []]);
});

test.each([
  ['there is none', () => json({ items: [summary(1, 71)] })],
  ['the list is refused', () => json({ detail: 'No.' }, 403)],
])('an early press has one made of the materials and the chat when %s', async (_, list) => {
  services.answers[LIST] = list;
  const sources = [
    { kind: 'resource', id: 4 },
    { kind: 'chat', id: 72 },
  ];
  expect([await press(72), made()]).toEqual([2, [sources]]);
  expect(wishIn(spoken.get(), enter(72))?.itemId).toBe(2);
});
