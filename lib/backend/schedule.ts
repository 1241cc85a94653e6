import { authedRequest } from './requests';

export type DayKey = 'mon' | 'tue' | 'wed' | 'thu' | 'fri' | 'sat' | 'sun';

/** One lesson of the weekly timetable. */
export interface ScheduleClass {
  id: string;
  /** The subject's name as the student typed it. */
  subject: string;
  /** "HH:MM" on the 24-hour clock, or empty when the class has no time. */
  time: string;
  /** May be empty. */
  room: string;
  /** "#RRGGBB". */
  color: string;
}

/** Each day's classes in the order in which they were entered. */
export type WeekSchedule = Record<DayKey, ScheduleClass[]>;

export interface ScheduleReply {
  /** Null when the account has never saved a timetable. */
  updated_at: string | null;
  week: WeekSchedule;
}

export const getSchedule = () => authedRequest<ScheduleReply>('/schedule');

export const putSchedule = (week: WeekSchedule) => authedRequest('/schedule', { method: 'PUT', body: week });
