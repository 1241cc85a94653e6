import type { Calls } from './calls';
import { recordingView } from './recordings';
import { deleteTopic, topicViews } from './topics';

const PURGE_AFTER_DAYS = 30;
const DAY = 24 * 60 * 60 * 1000;

export const trashCalls: Calls = {
  'GET /trash': ({ service, student }) => {
    const isOver = ({ trashed_at }: { trashed_at: string | null }) =>
      trashed_at !== null && Date.parse(trashed_at) + PURGE_AFTER_DAYS * DAY <= service.now();
    for (const topic of student.topics.filter(isOver)) deleteTopic(service, student, topic);
    for (const { key } of student.recordings.filter(isOver)) service.store.shelf.remove(key);
    student.recordings = student.recordings.filter((recording) => !isOver(recording));
    return {
      topics: topicViews(
        student,
        student.topics.filter((topic) => topic.trashed_at !== null),
      ),
      recordings: student.recordings.filter((recording) => recording.trashed_at !== null).map(recordingView),
      purge_after_days: PURGE_AFTER_DAYS,
    };
  },
};
