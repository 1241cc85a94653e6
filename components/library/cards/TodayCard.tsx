import { StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { ScheduleClass } from '@/lib/backend/schedule';
import { classTimeLine } from '@/lib/schedule/classList';
import { scheduleDotColor } from '@/lib/theme/scheduleDots';
import { HubCard } from '../hub/HubCard';
import { useLibraryState } from '../LibraryContext';
import { useCardStyles } from './cardStyles';

export function TodayCard() {
  const { card } = useCardStyles();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <HubCard to="schedule" style={[card, styles.card]}>
      <View style={styles.head}>
        <Glyph name="calendar" size={14} color={theme.SECTION_LABEL} />
        <Text style={styles.headText}>{t('common.today')}</Text>
      </View>
      <TodayBody />
    </HubCard>
  );
}

function TodayBody() {
  const styles = useStyles();
  const { theme, resolved } = useTheme();
  const ready = useLibraryState((library) => library.libraryReady);
  const classes = useLibraryState((library) => library.todayClasses);
  const hasMore = useLibraryState((library) => library.todayHasMore);
  const missed = useLibraryState((library) => library.timetableMissed);
  const subjects = useLibraryState((library) => library.subjects);
  if (!ready || !classes?.length) {
    const isWaiting = !ready || (classes === null && !missed);
    return (
      <View style={styles.middle}>
        {isWaiting ? (
          <Spinner color={theme.TEXT_SECONDARY} />
        ) : (
          <Text style={[styles.free, !classes && styles.missed]}>
            {t(classes ? 'library.no_classes_today' : 'chat.unreachable')}
          </Text>
        )}
      </View>
    );
  }
  return classes.map((entry, place) => (
    <ClassRow
      key={entry.id}
      entry={entry}
      colour={scheduleDotColor(entry, subjects, resolved)}
      goesOn={place < classes.length - 1 || hasMore}
    />
  ));
}

interface ClassRowProps {
  entry: ScheduleClass;
  colour: string;
  /** Another class follows, be it on the card or later in the day. */
  goesOn: boolean;
}

function ClassRow({ entry, colour, goesOn }: ClassRowProps) {
  const styles = useStyles();
  return (
    <View style={styles.row}>
      <View style={styles.line}>
        <View style={styles.ring}>
          <View style={[styles.dot, { backgroundColor: colour }]} />
        </View>
        {goesOn && <View style={styles.connector} />}
      </View>
      <View style={[styles.words, goesOn && styles.roomBelow]}>
        <Text numberOfLines={2} style={styles.subject}>
          {entry.subject}
        </Text>
        <Text numberOfLines={1} style={styles.when}>
          {classTimeLine(entry.time, entry.room)}
        </Text>
      </View>
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    card: { flexGrow: 1 },
    head: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 14 },
    headText: {
      fontSize: 12,
      fontWeight: '700',
      letterSpacing: 0.6,
      textTransform: 'uppercase',
      color: theme.SECTION_LABEL,
    },
    middle: { flex: 1, minHeight: 84, alignItems: 'center', justifyContent: 'center' },
    free: { fontSize: 15, textAlign: 'center', color: theme.TEXT_SECONDARY },
    missed: { fontSize: 13, lineHeight: 17 },
    row: { flexDirection: 'row', gap: 10 },
    line: { alignItems: 'center', paddingTop: 1 },
    ring: {
      width: 17,
      height: 17,
      borderRadius: 9,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.TL_DOT_RING,
    },
    dot: { width: 11, height: 11, borderRadius: 6 },
    connector: { flex: 1, width: 2, marginBottom: -1, backgroundColor: theme.TL_CONNECTOR },
    words: { flex: 1, gap: 1 },
    roomBelow: { paddingBottom: 18 },
    subject: { fontSize: 15, fontWeight: '600', lineHeight: 19, color: theme.TEXT_PRIMARY },
    when: { fontSize: 13, lineHeight: 17, color: theme.TEXT_SECONDARY },
  }),
);
