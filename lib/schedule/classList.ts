import type { ScheduleClass } from '../backend/schedule';

export const CLASS_LINE_SEPARATOR = ' · ';

/** Joins what there is to say of a class. */
export const joinClassLine = (parts: readonly string[]): string =>
  parts
    .map((part) => part.trim())
    .filter((part) => part !== '')
    .join(CLASS_LINE_SEPARATOR);

export const classTimeLine = (time: string, room: string): string => joinClassLine([time, room]);

/** By time, those without one last. Otherwise the order in which they were entered stays. */
export const orderDayClasses = (classes: readonly ScheduleClass[]): ScheduleClass[] =>
  [...classes].sort((one, other) => {
    const first = one.time.trim();
    const second = other.time.trim();
    if (first === second) return 0;
    if (first === '' || second === '') return first === '' ? 1 : -1;
    return first < second ? -1 : 1;
  });
