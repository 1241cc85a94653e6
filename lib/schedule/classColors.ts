import type { WeekSchedule } from '../backend/schedule';

/** Colours of the usual classes. The order decides when a name fits more than one row. */
export const CLASS_COLORS: Readonly<Record<string, string>> = {
  Math: '#5B61F6',
  Physics: '#2E8BF0',
  Biology: '#27C093',
  Chemistry: '#F5973B',
  Psychology: '#EC5BA6',
  History: '#C08A2E',
  English: '#EF5350',
  Economics: '#14B8B0',
  Italian: '#8B5CF6',
  Latin: '#64748B',
};

export const DEFAULT_CLASS_COLOR = '#5A52FF';

/** A class takes the colour of its namesake in the week, else that of the usual class of its name. */
export function colorForSubject(name: string, week?: WeekSchedule): string {
  const wanted = name.trim().toLowerCase();
  if (wanted === '') return DEFAULT_CLASS_COLOR;
  const { mon, tue, wed, thu, fri, sat, sun } = week ?? {};
  const namesake = [mon, tue, wed, thu, fri, sat, sun]
    .flatMap((classes) => classes ?? [])
    .find(({ subject }) => subject.trim().toLowerCase() === wanted);
  if (namesake) return namesake.color;
  const usual = Object.keys(CLASS_COLORS).find((subject) => subject.toLowerCase() === wanted);
  return (usual && CLASS_COLORS[usual]) || DEFAULT_CLASS_COLOR;
}
