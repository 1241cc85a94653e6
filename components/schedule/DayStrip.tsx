import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { capitalise, weekdayShort } from '@/i18n/dates';
import type { DayKey } from '@/lib/backend/schedule';
import { JS_DAY_KEYS } from '@/lib/schedule/calendarDay';
import { dayStripOffset } from '@/lib/schedule/dayStrip';
import { DAY_KEYS } from '@/lib/schedule/week';

interface DayStripProps {
  chosen: DayKey;
  onChoose: (day: DayKey) => void;
}

/** The days of the week, with the chosen one in the middle as far as the strip scrolls. */
export function DayStrip({ chosen, onChoose }: DayStripProps) {
  const styles = useStyles();
  const strip = useRef<ScrollView>(null);
  const centred = useRef(false);
  const [width, setWidth] = useState(0);
  const [contentWidth, setContentWidth] = useState(0);
  const [pills, setPills] = useState<Partial<Record<DayKey, { x: number; w: number }>>>({});
  const pill = pills[chosen];

  useEffect(() => {
    if (!pill || width <= 0 || contentWidth <= 0) return;
    strip.current?.scrollTo({ x: dayStripOffset(pill, width, contentWidth), animated: centred.current });
    centred.current = true;
  }, [pill, width, contentWidth]);

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onContentSizeChange={setContentWidth}
      style={styles.strip}
      contentContainerStyle={styles.days}
    >
      {DAY_KEYS.map((day) => {
        const on = day === chosen;
        return (
          <Pressable
            key={day}
            role="button"
            aria-selected={on}
            onPress={() => onChoose(day)}
            onLayout={({ nativeEvent }) => {
              const { x, width: w } = nativeEvent.layout;
              setPills((known) => ({ ...known, [day]: { x, w } }));
            }}
            style={({ pressed }) => [styles.pill, on && styles.chosen, pressed && styles.pressed]}
          >
            <Text style={[styles.label, on && styles.chosenLabel]}>
              {capitalise(weekdayShort(JS_DAY_KEYS.indexOf(day)))}
            </Text>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    strip: { flexGrow: 0, flexShrink: 0 },
    days: { flexGrow: 1, gap: 6, paddingHorizontal: 20, paddingVertical: 6 },
    pill: {
      flexGrow: 1,
      minWidth: 47,
      height: 42,
      paddingHorizontal: 8,
      borderRadius: 21,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.GLASS_FILL,
    },
    chosen: { borderColor: theme.ACCENT, backgroundColor: theme.ACCENT },
    pressed: { opacity: 0.7 },
    label: { fontSize: 15, color: theme.SCHEDULE_PILL_TEXT },
    chosenLabel: { fontWeight: '600', color: '#fff' },
  }),
);
