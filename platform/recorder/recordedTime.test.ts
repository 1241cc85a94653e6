import { expect, test } from 'vitest';
import { createRecordedTime } from './recordedTime';

const MINUTE = 60_000;

/** A phone whose recorder counts as Android's does: by the time of day, from when it last began or went on. */
function phone() {
  let [timeOfDay, steady, before] = [1e12, 5000, 0];
  let since: number | null = null;
  const recorder = () => before + (since === null ? 0 : timeOfDay - since);
  const recorded = createRecordedTime({ recorder, timeOfDay: () => timeOfDay, steady: () => steady });
  return {
    recorded,
    record() {
      since = timeOfDay;
      recorded();
    },
    pause() {
      before = recorder();
      since = null;
      recorded();
    },
    pass(ms: number) {
      timeOfDay += ms;
      steady += ms;
    },
    putClock(ms: number) {
      timeOfDay += ms;
    },
    end() {
      before = 0;
      since = null;
    },
  };
}

test.each([-60 * MINUTE, -3000, 3000, 60 * MINUTE])(
  'a clock that is put right by %d ms in the middle of a lesson and in its pause changes nothing',
  (change) => {
    const lesson = phone();
    lesson.record();
    lesson.pass(10 * MINUTE);
    lesson.putClock(change);
    lesson.pass(MINUTE);
    expect(lesson.recorded()).toBe(11 * MINUTE);
    lesson.pause();
    lesson.pass(MINUTE);
    lesson.putClock(change);
    // To a phone that sleeps meanwhile it looks the same.
    lesson.putClock(30 * MINUTE);
    lesson.record();
    lesson.pass(MINUTE);
    expect(lesson.recorded()).toBe(12 * MINUTE);
  },
);

test('a recorder that has ended by itself has recorded nothing, and the next lesson begins at 0', () => {
  const lesson = phone();
  lesson.record();
  lesson.pass(MINUTE);
  lesson.end();
  expect(lesson.recorded()).toBe(0);
  lesson.record();
  lesson.pass(2000);
  expect(lesson.recorded()).toBe(2000);
});
