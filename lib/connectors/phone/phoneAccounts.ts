import { t } from '@/i18n';
import type { PhoneCalendar } from '@/platform/calendars';

/** The calendars of one of the phone's accounts. */
export interface AccountCalendars {
  key: string;
  account: string;
  google: boolean;
  calendars: PhoneCalendar[];
}

export const isGoogleAccount = (account: string): boolean =>
  /^([^\s@]+@(gmail|googlemail)\.com|gmail|google)$/.test(account.trim().toLowerCase());

/** In the phone's order of accounts, each account's calendars by title. */
export function groupByAccount(calendars: readonly PhoneCalendar[]): AccountCalendars[] {
  const groups = new Map<string, AccountCalendars>();
  for (const calendar of calendars) {
    const account = calendar.account.trim() || t('connectors.account_other');
    const key = calendar.accountId ? `id:${calendar.accountId}` : `name:${account}`;
    const group = groups.get(key) ?? { key, account, google: isGoogleAccount(account), calendars: [] };
    group.calendars.push(calendar);
    groups.set(key, group);
  }
  for (const group of groups.values()) {
    group.calendars.sort((one, other) => one.title.localeCompare(other.title));
  }
  return [...groups.values()];
}
