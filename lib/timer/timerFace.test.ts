import { expect, test } from 'vitest';
import { fmt } from './timerClock';
import { libraryFace, ringLabel, startLabel, type TimerFigures } from './timerFace';

const ready: TimerFigures = {
  timerMode: 'pomo',
  selectedDuration: 1500,
  timeLeft: 1500,
  elapsed: 65,
  isActive: false,
};
const stopwatch = { ...ready, timerMode: 'stopwatch' } as const;

test.each<[TimerFigures, string, string, string]>([
  [ready, '25:00 Focus Timer', 'READY', 'Start'],
  [{ ...ready, isActive: true }, '25:00 Focusing, lit', 'FOCUSING', 'Start'],
  [{ ...ready, timeLeft: 1499 }, '24:59 Paused', 'PAUSED', 'Resume'],
  [{ ...ready, timeLeft: 0 }, '00:00 Finished', 'COMPLETE', 'Start'],
  [{ ...stopwatch, elapsed: 0 }, '25:00 Focus Timer', 'STOPWATCH', 'Start'],
  [{ ...stopwatch, isActive: true }, '01:05 Focusing, lit', 'COUNTING UP', 'Start'],
  [{ ...stopwatch, elapsed: 6000 }, '100:00 Paused', 'PAUSED', 'Resume'],
])('a timer at %j is worded for its card, ring and button', (figures, card, ring, start) => {
  const { seconds, label, lit } = libraryFace(figures);
  expect(`${fmt(seconds)} ${label}${lit ? ', lit' : ''}`).toBe(card);
  expect([ringLabel(figures), startLabel(figures)]).toEqual([ring, start]);
});
