import type { StudentData, SubjectRecord } from '../records';
import type { Service } from '../service';

const SUBJECTS: SubjectRecord[] = [
  { id: 'physics', name: 'Physics', color: '#5A52FF', isCustom: false, clientUpdatedAt: 0 },
  { id: 'calculus', name: 'Maths', color: '#FF7AB6', isCustom: false, clientUpdatedAt: 0 },
  { id: 'history', name: 'History', color: '#A88BFF', isCustom: false, clientUpdatedAt: 0 },
];

/** Gives a student what a term at school leaves behind. */
export function fillDemoStudent(_service: Service, student: StudentData): void {
  student.subjects = SUBJECTS.map((subject) => ({ ...subject }));
}
