import { requireOptionalNativeModule } from 'expo';
import type { PhoneCalendars } from './types';

export type * from './types';

let found: PhoneCalendars | null | undefined;

/** Loading the package fails in an app that was built without it, so it is loaded only where it is. */
function findCalendars(): PhoneCalendars | null {
  if (!requireOptionalNativeModule('CalendarNext') || !requireOptionalNativeModule('ExpoCalendar'))
    return null;
  const { androidCalendars }: typeof import('./androidCalendars') = require('./androidCalendars');
  return androidCalendars;
}

/** Null in an app that was built without calendars. */
export function phoneCalendars(): PhoneCalendars | null {
  if (found === undefined) found = findCalendars();
  return found;
}
