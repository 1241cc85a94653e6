import { randomUUID } from 'node:crypto';
import type { StudentData } from '../records';
import type { Service } from '../service';
import { bells } from './bells';
import { lessonText } from './lessonTexts';

interface DemoLesson {
  title: string;
  seconds: number;
  daysAgo: number;
  trashedDaysAgo?: number;
  failure?: string;
  transcribed?: true;
  /** Marked moments: the second and the name that the student gave. */
  flags?: readonly [second: number, name: string | null][];
}

/** Oldest first. */
const LESSONS: readonly DemoLesson[] = [
  { title: 'Bells, second take', seconds: 12, daysAgo: 28, trashedDaysAgo: 20 },
  { title: 'Recording 2', seconds: 0, daysAgo: 16, failure: 'empty' },
  { title: 'Dante, first canto', seconds: 48, daysAgo: 9, transcribed: true },
  { title: 'Bells instead of a lesson', seconds: 24, daysAgo: 3, flags: [[8, 'The high one']] },
  {
    title: 'Photosynthesis, lesson 2',
    seconds: 95,
    daysAgo: 0.001,
    flags: [
      [21, null],
      [52, 'In every test'],
    ],
  },
];

export function addLessons(service: Service, student: StudentData, before: (days: number) => string): void {
  const newId = () => service.store.newId(student);
  for (const [index, lesson] of LESSONS.entries()) {
    const { title, seconds, daysAgo, trashedDaysAgo, failure = null, transcribed, flags = [] } = lesson;
    const key = randomUUID();
    service.store.shelf.put(key, failure ? Buffer.alloc(0) : bells(seconds));
    student.recordings.push({
      id: newId(),
      seq: index + 1,
      title,
      duration_seconds: failure ? null : seconds,
      created_at: before(daysAgo),
      updated_at: before(daysAgo),
      trashed_at: trashedDaysAgo === undefined ? null : before(trashedDaysAgo),
      key,
      mime: 'audio/wav',
      uploaded: true,
      failure_code: failure,
      topic_id: null,
      flags: flags.map(([second, name]) => ({ id: newId(), offset_ms: second * 1000, note: null, name })),
      transcripts: transcribed
        ? [{ resource_id: newId(), created_at: before(daysAgo), content: lessonText(title) }]
        : [],
    });
  }
}
