import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { TODAY_FLEX_WIDE } from '@/lib/layout/libraryLayout';
import { classTimeLine } from '@/lib/schedule/classList';
import { HubCard } from '../hub/HubCard';
import { useLibraryState } from '../LibraryContext';
import { useLibraryLayout } from '../useSidebarLayout';

/** Today's classes, the timer and the recorder. */
export function LiveCards() {
  const styles = useStyles();
  const { wide } = useLibraryLayout();
  const ready = useLibraryState((library) => library.libraryReady);
  const classes = useLibraryState((library) => library.todayClasses);
  return (
    <View style={styles.row}>
      <HubCard to="schedule" style={[styles.card, { flex: wide ? TODAY_FLEX_WIDE : 1.5 }]}>
        <Text style={styles.label}>{t('common.today')}</Text>
        {!ready && <ActivityIndicator />}
        {ready && classes.length === 0 && <Text style={styles.line}>{t('library.no_classes_today')}</Text>}
        {ready &&
          classes.map(({ id, subject, time, room }) => (
            <View key={id}>
              <Text style={styles.name}>{subject}</Text>
              <Text style={styles.line}>{classTimeLine(time, room)}</Text>
            </View>
          ))}
      </HubCard>
      <View style={styles.column}>
        <HubCard to="timer" style={[styles.card, styles.half]}>
          <Text style={styles.name}>{t('timer.card_title')}</Text>
        </HubCard>
        <HubCard to="recordings" style={[styles.card, styles.half]}>
          <Text style={styles.name}>{t('rec.cell_idle')}</Text>
        </HubCard>
      </View>
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', gap: 16, marginBottom: 24 },
    column: { flex: 1, gap: 16 },
    card: {
      gap: 8,
      padding: 18,
      borderRadius: 24,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.GLASS_FILL,
    },
    half: { flex: 1, minHeight: 84, justifyContent: 'center' },
    label: { fontSize: 12, fontWeight: '600', textTransform: 'uppercase', color: theme.SECTION_LABEL },
    name: { fontSize: 15, fontWeight: '600', color: theme.TEXT_PRIMARY },
    line: { fontSize: 13, color: theme.TEXT_SECONDARY },
  }),
);
