import type { PhoneCalendar, PhoneCalendars, PhoneEvent, PhonePermission } from './types';

export type { PhoneCalendar, PhoneCalendars, PhoneEvent, PhonePermission } from './types';

/** The calendars of a test's phone. */
export const phone = {
  permission: { status: 'granted', canAskAgain: true } as PhonePermission,
  calendars: [] as PhoneCalendar[],
  events: [] as PhoneEvent[],
  /** The ids of the calendars whose events were read. */
  read: [] as string[],
  reset() {
    phone.permission = { status: 'granted', canAskAgain: true };
    phone.calendars = [];
    phone.events = [];
    phone.read = [];
  },
};

const adapter: PhoneCalendars = {
  permission: async () => phone.permission,
  calendars: async () => phone.calendars,
  async events(calendarIds, from, to) {
    phone.read.push(...calendarIds);
    return phone.events.filter(
      ({ calendarId, start, end }) =>
        calendarIds.includes(calendarId) && new Date(start) < to && new Date(end) > from,
    );
  },
};

export const phoneCalendars = (): PhoneCalendars | null => adapter;
