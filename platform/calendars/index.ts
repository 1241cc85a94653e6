import { EntityTypes, getCalendarPermissions, getCalendars, listEvents } from 'expo-calendar';
import { READ_AROUND_DAYS, readEvents, type StoredEvent } from './readEvents';
import type { PhoneCalendars } from './types';

export type { PhoneCalendar, PhoneCalendars, PhoneEvent, PhonePermission } from './types';

/** A calendar as Android gives it. The package's types for browsers know none of its fields. */
interface StoredCalendar {
  id: string;
  title?: string | null;
  color?: string | null;
  source?: { name?: string | null };
}

/** Milliseconds between reads of a list that comes back empty: a phone may still be opening its calendars. */
const EMPTY_RETRY_MS = [300, 800, 1500];

async function readCalendars(): Promise<StoredCalendar[]> {
  let found: object[] = await getCalendars(EntityTypes.EVENT);
  for (const wait of EMPTY_RETRY_MS) {
    if (found.length > 0) break;
    await new Promise((resolve) => setTimeout(resolve, wait));
    found = await getCalendars(EntityTypes.EVENT);
  }
  return found as StoredCalendar[];
}

const daysFrom = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

const calendars: PhoneCalendars = {
  async permission() {
    const { status, canAskAgain } = await getCalendarPermissions();
    return { status, canAskAgain };
  },
  calendars: async () =>
    (await readCalendars()).map(({ id, title, color, source }) => ({
      id,
      title: title ?? '',
      color: color ?? null,
      account: source?.name ?? '',
    })),
  async events(calendarIds, from, to) {
    if (calendarIds.length === 0) return [];
    const around = [daysFrom(from, -READ_AROUND_DAYS), daysFrom(to, READ_AROUND_DAYS)] as const;
    const stored: object[] = await listEvents([...calendarIds], ...around);
    return readEvents(stored as StoredEvent[], from, to);
  },
};

/** Null where there are no calendars to read. */
export const phoneCalendars = (): PhoneCalendars | null => calendars;
