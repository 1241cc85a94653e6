import type { PhoneCalendars } from './types';

export type { PhoneCalendar, PhoneCalendars, PhoneEvent, PhonePermission } from './types';

/** A page can't see the calendars of the phone or computer that it runs on. */
export const phoneCalendars = (): PhoneCalendars | null => null;
