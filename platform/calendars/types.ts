export interface PhonePermission {
  status: 'granted' | 'denied' | 'undetermined';
  /** The phone would still show its question. */
  canAskAgain: boolean;
}

export interface PhoneCalendar {
  id: string;
  title: string;
  /** As the phone gives it, or null. */
  color: string | null;
  /** The name of the account that it comes from, often a mail address. */
  account: string;
}

export interface PhoneEvent {
  id: string;
  calendarId: string;
  title: string;
  /** Moments in UTC with milliseconds. All-day events run from one local midnight to another. */
  start: string;
  end: string;
  allDay: boolean;
}

/** Reads the calendars that the student keeps on the phone. A refusal of the phone reaches the caller. */
export interface PhoneCalendars {
  /** What the phone allows now. Asks nobody. */
  permission(): Promise<PhonePermission>;
  calendars(): Promise<PhoneCalendar[]>;
  /** What takes place in these calendars between the two moments, in part at least. */
  events(calendarIds: readonly string[], from: Date, to: Date): Promise<PhoneEvent[]>;
}
