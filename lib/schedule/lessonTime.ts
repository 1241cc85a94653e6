/** A time as typed: "HH:MM", or empty for a class without a time. */
export type LessonTime = { ok: true; time: string } | { ok: false };

/** Reads what students write for a time: 9, 930, 9:30, 9.30, 9,30 or 9h30. */
export function readLessonTime(text: string): LessonTime {
  const typed = text.trim();
  if (typed === '') return { ok: true, time: '' };
  const parts =
    /^([0-9]{1,2})\s*[:.,hH]\s*([0-9]{0,2})$/.exec(typed) ?? /^([0-9]{1,2}?)([0-9]{2})?$/.exec(typed);
  if (!parts) return { ok: false };
  const hours = Number(parts[1]);
  const minutes = Number(parts[2] ?? 0);
  if (hours > 23 || minutes > 59) return { ok: false };
  return { ok: true, time: [hours, minutes].map((part) => String(part).padStart(2, '0')).join(':') };
}

/** What the time field keeps of a text typed or pasted into it. */
export const lessonTimeKeystroke = (text: string): string => text.replace(/[^0-9:.,hH]/g, '').slice(0, 5);
