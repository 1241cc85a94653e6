import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TryAgain } from '@/components/controls/TryAgain';
import { useStore } from '@/components/controls/useStore';
import { t } from '@/i18n';
import type { DayKey } from '@/lib/backend/schedule';
import { presentDay } from '@/lib/controls/presentDay';
import { eventTimeWords } from '@/lib/schedule/calendarDay';
import { type CalendarDay, loadCalendarDay } from '@/lib/schedule/calendarEvents';

interface ScheduleCalendarEventsProps {
  day: DayKey;
  /** Colour of the titles. */
  ink: string;
  /** Colour of everything else that is written. */
  sub: string;
  /** Colour of the lines between events. */
  line: string;
}

/** What the student's own calendars hold for the day. Draws nothing while none is connected. */
export function ScheduleCalendarEvents({ day, ink, sub, line }: ScheduleCalendarEventsProps) {
  const today = useStore(presentDay);
  const [shown, setShown] = useState<CalendarDay | null>(null);
  const [tries, setTries] = useState(0);
  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies(tries): each try reads the day again
    useCallback(() => {
      let wanted = true;
      void loadCalendarDay(day, today).then((found) => {
        if (wanted) setShown(found);
      });
      return () => {
        wanted = false;
      };
    }, [day, today, tries]),
  );
  if (!shown) return null;
  const { date, events, problem } = shown;
  return (
    <View style={styles.block}>
      <Text role="heading" style={[styles.heading, { color: sub }]}>
        {t('schedule.cal_heading')}
      </Text>
      {problem !== null ? (
        <View>
          <Text role="alert" accessibilityLiveRegion="polite" style={[styles.none, { color: sub }]}>
            {problem}
          </Text>
          <TryAgain onPress={() => setTries(tries + 1)} style={styles.retry} />
        </View>
      ) : (
        events.length === 0 && <Text style={[styles.none, { color: sub }]}>{t('schedule.cal_none')}</Text>
      )}
      {events.map((event, place) => (
        <View
          key={`${event.id} ${event.start}`}
          style={[styles.event, place > 0 && [styles.divided, { borderTopColor: line }]]}
        >
          <View style={[styles.dot, { backgroundColor: event.color ?? sub }]} />
          <View style={styles.words}>
            <Text numberOfLines={2} style={[styles.title, { color: ink }]}>
              {event.title.trim() || t('schedule.cal_untitled')}
            </Text>
            <Text style={[styles.time, { color: sub }]}>{eventTimeWords(event, date)}</Text>
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { marginTop: 30 },
  heading: { marginBottom: 6, fontSize: 13, fontWeight: '600', letterSpacing: 0.2 },
  retry: { alignSelf: 'flex-start', paddingHorizontal: 0 },
  none: { fontSize: 15, lineHeight: 21 },
  event: { flexDirection: 'row', gap: 14, paddingVertical: 12, paddingLeft: 7 },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
  dot: { width: 10, height: 10, marginTop: 6, borderRadius: 5 },
  words: { flex: 1, gap: 2 },
  title: { fontSize: 16, lineHeight: 22, fontWeight: '500' },
  time: { fontSize: 14, lineHeight: 19 },
});
