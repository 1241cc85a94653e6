import { useStore } from '@/components/controls/useStore';
import { useHubDraft } from '@/components/library/hub/useHubDraft';
import type { DayKey } from '@/lib/backend/schedule';
import { presentDay } from '@/lib/controls/presentDay';
import { JS_DAY_KEYS } from '@/lib/schedule/calendarDay';

const weekdayOf = (date: Date): DayKey => JS_DAY_KEYS[date.getDay()] ?? 'mon';

/**
 * The weekday on show, at first today. On a new day it moves on, unless the student has chosen another one or is
 * writing a class.
 */
export function useShownDay(writing: boolean): [day: DayKey, choose: (day: DayKey) => void] {
  const today = useStore(presentDay);
  const [day, setDay] = useHubDraft('schedule.day', () => weekdayOf(today));
  const [seenOn, setSeenOn] = useHubDraft('schedule.seenOn', today);
  if (seenOn !== today) {
    setSeenOn(today);
    if (day === weekdayOf(seenOn) && !writing) setDay(weekdayOf(today));
  }
  return [day, setDay];
}
