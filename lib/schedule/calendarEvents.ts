import { type PhoneEvent, phoneCalendars } from '@/platform/calendars';
import { getGoogleEvents } from '../backend/google';
import type { DayKey } from '../backend/schedule';
import { connectorStore } from '../connectors/connectorSettings';
import {
  asDayEvent,
  dayString,
  dropSameAsGoogle,
  lockedByGoogle,
  readableAppleIds,
} from '../connectors/dayEvents';
import { googleStore } from '../connectors/googleStore';
import { dateForWeekday, dayWindow, sortDayEvents } from './calendarDay';

export const GOOGLE_EVENT_COLOR = '#4285F4';

export interface DayEvent extends PhoneEvent {
  /** Null when its calendar has none. */
  color: string | null;
}

export interface CalendarDay {
  date: Date;
  events: DayEvent[];
}

/** A source that fails has no events; the timetable around them is what the student came for. */
const orNone = <Found>(events: Promise<Found[]>): Promise<Found[]> => events.catch(() => []);

async function googleEventsOn(date: Date): Promise<DayEvent[]> {
  const day = dayString(date);
  return (await getGoogleEvents(day, day))
    .map(asDayEvent)
    .filter((event) => event !== null)
    .map((event) => ({ ...event, color: GOOGLE_EVENT_COLOR }));
}

/** Null when the student has chosen none of the phone's calendars, or the phone doesn't let them be read. */
async function phoneEventsOn(
  date: Date,
  googleEmail: string | null,
  google: readonly DayEvent[],
): Promise<DayEvent[] | null> {
  const phone = phoneCalendars();
  if (!phone) return null;
  const { on, ids } = (await connectorStore.load()).calendar;
  if (!on || ids.length === 0 || (await phone.permission('calendar')).status !== 'granted') return null;

  async function read(adapter: typeof phone & object): Promise<DayEvent[]> {
    const calendars = await adapter.calendars('calendar');
    const readable = readableAppleIds(ids, lockedByGoogle(calendars, googleEmail));
    const { from, to } = dayWindow(date);
    const events = await adapter.events(readable, from, to);
    const colorOf = (id: string) => calendars.find((calendar) => calendar.id === id)?.color ?? null;
    return dropSameAsGoogle(events, google).map((event) => ({ ...event, color: colorOf(event.calendarId) }));
  }
  return orNone(read(phone));
}

/** What the student's calendars hold for the next such weekday. Null when no calendar is connected. */
export async function loadCalendarDay(day: DayKey, now: Date): Promise<CalendarDay | null> {
  const date = dateForWeekday(day, now);
  const google = (googleStore.get() ?? (await googleStore.refresh()))?.calendar;
  const googleCounts = google?.enabled === true && google.connected;
  const googleEvents = googleCounts ? await orNone(googleEventsOn(date)) : [];
  const email = googleCounts ? google.email : null;
  const phoneEvents = await phoneEventsOn(date, email, googleEvents).catch(() => null);
  if (!googleCounts && !phoneEvents) return null;
  return { date, events: sortDayEvents([...(phoneEvents ?? []), ...googleEvents]) };
}
