import type { Scheme } from './scheme';
import { folderTone } from './subjectGradients';

/** A subject's name as students mean it: without accents, capitals or spaces around it. */
export function folderKey(name: string): string {
  return name
    .trim()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();
}

export function folderFor<Subject extends { name: string }>(
  name: string,
  subjects: readonly Subject[],
): Subject | null {
  const key = folderKey(name);
  if (!key) return null;
  return subjects.find((subject) => folderKey(subject.name) === key) ?? null;
}

/** A class of the timetable takes the colour of the student's subject of that name, else its own. */
export function scheduleDotColor(
  entry: { subject: string; color: string },
  subjects: readonly { name: string; color: string }[],
  scheme: Scheme,
): string {
  const subject = folderFor(entry.subject, subjects);
  return subject ? folderTone(subject.color, scheme) : entry.color;
}
