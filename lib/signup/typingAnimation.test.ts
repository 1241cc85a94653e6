import { expect, test } from 'vitest';
import { nextRotation, phraseLines, ROTATION_START, typedLines, typedPrefix } from './typingAnimation';

test('a line types, holds, erases and goes on to the next phrase, for ever', () => {
  const lengths = [2, 1];
  let state = ROTATION_START;
  const seen: string[] = [];
  for (let step = 0; step < 11; step++) {
    const { next, afterMs } = nextRotation(state, lengths);
    seen.push(`${next.index}:${next.shown}${next.erasing ? '-' : ''} after ${afterMs}`);
    state = next;
  }
  expect(seen).toEqual([
    '0:1 after 55',
    '0:2 after 55',
    '0:2- after 2500',
    '0:1- after 28',
    '0:0- after 28',
    '1:0 after 55',
    '1:1 after 55',
    '1:1- after 2500',
    '1:0- after 28',
    '0:0 after 55',
    '0:1 after 55',
  ]);
  expect(nextRotation({ index: 3, shown: 0, erasing: true }, []).next.index).toBe(0);
});

test('an emoji is typed in one step', () => {
  expect(typedPrefix('a👩b', 2, false)).toBe('a👩');
  expect(typedLines(['👩👩'], 1)).toEqual(['👩']);
});

const phrase = "Let's make studying lighter.";
const lines = ["Let's make ", 'studying lighter.'];

test('a phrase breaks where its layout does', () => {
  expect(phraseLines(phrase, lines)).toEqual(lines);
  expect(phraseLines(phrase, ["Let's make", '', ' studying lighter. '])).toEqual(lines);
  expect(phraseLines(phrase, ["Let's make", 'lighter.'])).toBeNull();
  expect(phraseLines(phrase, ["Let's make"])).toBeNull();
  expect(phraseLines(phrase, [])).toBeNull();
});

test('the caret moves down as soon as a line is full', () => {
  expect([0, 5, 11, 13, 99].map((shown) => typedLines(lines, shown))).toEqual([
    [''],
    ["Let's"],
    ["Let's make ", ''],
    ["Let's make ", 'st'],
    lines,
  ]);
});
