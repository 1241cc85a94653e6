import { beforeEach, expect, it } from 'vitest';
import { makeTransitionGate, type TransitionGate } from './transitionGate';

let gate: TransitionGate;
let frames: (() => void)[];
let timers: { callback: () => void; milliseconds: number }[];
let ran: string[];

function drawFrame() {
  for (const callback of frames.splice(0)) callback();
}

const note = (name: string) => () => void ran.push(name);

beforeEach(() => {
  frames = [];
  timers = [];
  ran = [];
  gate = makeTransitionGate({
    nextFrame: (callback) => void frames.push(callback),
    later: (callback, milliseconds) => void timers.push({ callback, milliseconds }),
  });
});

it('lets work through at once while nothing slides', () => {
  gate.whenSettled(note('load'));
  expect(ran).toEqual(['load']);
});

it('holds work until every slide has ended and a frame has passed', async () => {
  const endFirst = gate.begin();
  const endSecond = gate.begin();
  gate.whenSettled(note('first'));
  gate.whenSettled(note('cancelled'))();
  const settled = gate.settled().then(note('promise'));
  endFirst();
  endFirst();
  drawFrame();
  expect([gate.busy(), ran]).toEqual([true, []]);

  endSecond();
  gate.whenSettled(note('last'));
  expect([gate.busy(), ran]).toEqual([false, []]);
  drawFrame();
  await settled;
  expect(ran).toEqual(['first', 'last', 'promise']);
});

it('keeps waiting when another slide begins before the frame', () => {
  const end = gate.begin();
  gate.whenSettled(note('load'));
  end();
  const endNext = gate.begin();
  drawFrame();
  expect(ran).toEqual([]);
  endNext();
  drawFrame();
  expect(ran).toEqual(['load']);
});

it('ends a forgotten slide by itself', () => {
  const end = gate.begin();
  gate.whenSettled(note('load'));
  expect(timers.map((timer) => timer.milliseconds)).toEqual([1000]);
  timers[0]?.callback();
  end();
  drawFrame();
  expect([gate.busy(), ran]).toEqual([false, ['load']]);
  gate.begin();
  expect(gate.busy()).toBe(true);
});

it('runs the rest when one callback fails, and reports the failure', () => {
  const end = gate.begin();
  gate.whenSettled(() => {
    throw new Error('broken list');
  });
  gate.whenSettled(note('load'));
  end();
  expect(drawFrame).toThrow('broken list');
  expect(ran).toEqual(['load']);
});
