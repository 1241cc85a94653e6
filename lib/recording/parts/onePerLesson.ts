import { onAccountChange } from '@/lib/account/activeAccount';
import type { Recording } from '@/lib/backend/recordings';

/**
 * Does something slow once for each lesson: whoever asks for it again meanwhile, also from a page that was opened since,
 * gets the same result.
 */
export function onePerLesson<Lesson extends Pick<Recording, 'id'>, Result>(
  begin: (lesson: Lesson) => Promise<Result>,
): (lesson: Lesson) => Promise<Result> {
  const underWay = new Map<number, Promise<Result>>();
  onAccountChange(() => underWay.clear());
  return (lesson) => {
    const known = underWay.get(lesson.id);
    if (known) return known;
    const begun = begin(lesson).finally(() => {
      if (underWay.get(lesson.id) === begun) underWay.delete(lesson.id);
    });
    underWay.set(lesson.id, begun);
    return begun;
  };
}
