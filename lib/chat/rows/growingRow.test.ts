import { expect, test } from 'vitest';
import { createStore } from '@/lib/controls/store';
import type { ChatRow } from '../thread/thread';
import { steadyRows, textOf } from './growingRow';

const question: ChatRow = { id: 'm1', role: 'user', text: 'Why?' };
const answer = (text: string, more: Partial<ChatRow> = { streaming: true }): ChatRow => ({
  id: 'm2',
  role: 'assistant',
  text,
  ...more,
});

test('the list keeps its rows while an answer grows, and only then', () => {
  const rows = createStore<readonly ChatRow[]>([question, answer('')]);
  const steady = steadyRows(rows);
  const changesWith = (...next: ChatRow[]) => {
    const before = steady.get();
    rows.set(next);
    return steady.get() !== before;
  };
  expect(changesWith(question, answer('Because of the'))).toBe(true); // takes the place of the dots
  expect(changesWith(question, answer('Because of the sun'))).toBe(false);
  expect(changesWith(question, answer('Because of the sun, which'))).toBe(false);
  const [, drawn] = steady.get();
  expect(drawn && textOf(rows, drawn)).toBe('Because of the sun, which');

  expect(changesWith({ ...question, serverId: 7 }, answer('Because of the sun, which is'))).toBe(true);
  expect(changesWith(question, answer('Because of the sun, which is hot.', { mode: 'fast' }))).toBe(true);
  expect(changesWith(question, answer('Another text', { mode: 'fast' }))).toBe(true);
  expect(changesWith(question)).toBe(true);
});
