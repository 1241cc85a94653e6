import { expect, it } from 'vitest';
import type { MapState } from './conceptMap';
import { createMapStore, mapHref } from './mapStore';

const state: MapState = { itemId: 4, status: 'ready', failure: null, map: null, style: 'mind' };

it('hands a question to its own chat, once', () => {
  const store = createMapStore();
  store.ask(7, 'What is a wall?');
  store.ask(7, 'What is a nucleus?');
  expect([store.takeAsk(9), store.takeAsk(null)]).toEqual([null, null]);
  expect([store.takeAsk(7), store.takeAsk(7)]).toEqual(['What is a nucleus?', null]);
});

it('tells everybody, also when one stops listening meanwhile', () => {
  const store = createMapStore();
  const told: string[] = [];
  const stop = store.subscribe(() => {
    told.push('first');
    stop();
  });
  store.subscribe((messageId) => told.push(`second ${messageId}`));
  store.publish(12, state);
  store.publish(13, state);
  expect(told).toEqual(['first', 'second 12', 'second 13']);
});

it('writes the address of a map', () => {
  expect(mapHref(12, 34, null, 'Physics · Waves')).toBe(
    '/map?message=12&item=34&sub=Physics%20%C2%B7%20Waves',
  );
  expect(mapHref(null, 34, 5, 'A & B')).toBe('/map?item=34&conversation=5&sub=A%20%26%20B');
});
