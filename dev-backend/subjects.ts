import { type Calls, Refusal } from './calls';
import type { SubjectRecord } from './records';
import { isRecord } from './requestFields';
import { trashTopics } from './topics';

export const subjectCalls: Calls = {
  'GET /subjects': ({ student }) => student.subjects,

  'PUT /subjects': ({ student, body }) => {
    if (!Array.isArray(body)) throw new Refusal(422, 'The subjects have to be a list.');
    student.subjects = mergedSubjects(student.subjects, body.map(subjectOf));
    return student.subjects;
  },

  'POST /subjects/:subjectId/trash': ({ service, student, params }) => {
    const topics = student.topics.filter((topic) => topic.subject_id === params.subjectId);
    return { trashed: trashTopics(topics, service.now()) };
  },
};

/** The newer record of each id wins; of two equally new ones the incoming one stays. Tombstones are never dropped. */
export function mergedSubjects(kept: SubjectRecord[], incoming: SubjectRecord[]): SubjectRecord[] {
  const merged = new Map(kept.map((subject) => [subject.id, subject]));
  for (const subject of incoming) {
    const current = merged.get(subject.id);
    if (!current || subject.clientUpdatedAt >= current.clientUpdatedAt) merged.set(subject.id, subject);
  }
  return [...merged.values()];
}

function subjectOf(value: unknown): SubjectRecord {
  if (
    !isRecord(value) ||
    typeof value.id !== 'string' ||
    !value.id ||
    typeof value.name !== 'string' ||
    typeof value.color !== 'string' ||
    typeof value.isCustom !== 'boolean' ||
    !isStamp(value.clientUpdatedAt) ||
    !(value.icon === undefined || typeof value.icon === 'string') ||
    !(value.deletedAt === undefined || isStamp(value.deletedAt))
  ) {
    throw new Refusal(422, 'A subject of the list has a missing or wrong field.');
  }
  return {
    id: value.id,
    name: value.name,
    color: value.color,
    isCustom: value.isCustom,
    clientUpdatedAt: value.clientUpdatedAt,
    ...(value.icon === undefined ? {} : { icon: value.icon }),
    ...(value.deletedAt === undefined ? {} : { deletedAt: value.deletedAt }),
  };
}

function isStamp(value: unknown): value is number {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}
