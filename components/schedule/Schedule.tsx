import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { GlassBackButton } from '@/components/controls/GlassBackButton';
import { Spinner } from '@/components/controls/Spinner';
import { useStore } from '@/components/controls/useStore';
import { backOrHome } from '@/components/library/hub/backOrHome';
import { useHubDraft } from '@/components/library/hub/useHubDraft';
import { useHubPage } from '@/components/library/hub/useHubPage';
import { useSidebarLayout } from '@/components/library/useSidebarLayout';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useCrashCrumbs } from '@/components/start/useCrashCrumbs';
import { useSessionCheck } from '@/components/start/useSessionCheck';
import { createThemedStyles, GlobalBackground, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { ScheduleClass } from '@/lib/backend/schedule';
import { loadSelectedSubjects } from '@/lib/library/subjects/subjectStore';
import type { Subject } from '@/lib/library/subjects/subjects';
import { colorForSubject } from '@/lib/schedule/classColors';
import { SCHEDULE_SYNC_LINE } from '@/lib/schedule/scheduleSync';
import { createTimetable, withClassAdded, withClassDeleted, withClassEdited } from '@/lib/schedule/timetable';
import { scheduleDotColor } from '@/lib/theme/scheduleDots';
import { androidShadow, withOpacity } from '@/lib/theme/shadows';
import { ClassSheet } from './ClassSheet';
import { ClassTimeline } from './ClassTimeline';
import { DayStrip } from './DayStrip';
import { ScheduleCalendarEvents } from './ScheduleCalendarEvents';
import { ScheduleHeader, TimetableNotice } from './ScheduleHeader';
import { useShownDay } from './useShownDay';

export function Schedule() {
  useLanguageUpdates();
  useSessionCheck();
  useCrashCrumbs('schedule');
  const styles = useStyles();
  const { theme, resolved } = useTheme();
  const { showBack } = useHubPage('schedule');
  const { wide, pad, insets } = useSidebarLayout();
  /** Keeps the card off the sidebar. */
  const side = wide ? 14 : 0;
  const router = useRouter();
  const [timetable] = useState(createTimetable);
  useEffect(() => timetable.start(), [timetable]);
  const { week, isWhole, notice } = useStore(timetable.state);
  const subjects = useSavedSubjects();
  const [editing, setEditing] = useHubDraft('schedule.editing', false);
  /** What the sheet is open for. */
  const [sheet, setSheet] = useHubDraft<{ edited: ScheduleClass | null } | null>('schedule.sheet', null);
  const closeSheet = () => setSheet(null);
  const [day, chooseDay] = useShownDay(sheet !== null);
  const isKnown = week !== null && (isWhole || week[day].length > 0);

  const colourOf = (subject: string) =>
    scheduleDotColor({ subject, color: colorForSubject(subject, week ?? undefined) }, subjects, resolved);

  function change(next: ReturnType<typeof withClassDeleted>) {
    void timetable.change(next);
    closeSheet();
  }

  return (
    <GlobalBackground>
      <View style={[styles.page, { paddingTop: insets.top, paddingLeft: pad + side, paddingRight: side }]}>
        {showBack ? (
          <View style={styles.back}>
            <GlassBackButton onPress={() => backOrHome(router)} />
          </View>
        ) : (
          <View style={styles.gap} />
        )}
        <ScheduleHeader editing={editing} onToggle={week ? () => setEditing(!editing) : null} />
        <DayStrip chosen={day} onChoose={chooseDay} />
        {notice && <TimetableNotice {...notice} />}
        <View style={styles.card}>
          <ScrollView
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[styles.timeline, { paddingBottom: insets.bottom + 40 }]}
          >
            <View style={styles.head}>
              <Text role="heading" style={styles.headLabel}>
                {t('schedule.daily_timeline')}
              </Text>
              <Text style={styles.headCount}>
                {isKnown
                  ? t('schedule.class_count', { count: week[day].length })
                  : t('schedule.class_count_unknown')}
              </Text>
            </View>
            {week ? (
              <ClassTimeline
                classes={week[day]}
                subjects={subjects}
                editing={editing}
                onEdit={(edited) => setSheet({ edited })}
                onAdd={() => setSheet({ edited: null })}
              />
            ) : (
              <Spinner color={theme.SCHEDULE_FIELD_LABEL} />
            )}
            <ScheduleCalendarEvents
              day={day}
              ink={theme.SCHEDULE_SUBJECT}
              sub={theme.SCHEDULE_FIELD_LABEL}
              line={withOpacity(theme.SCHEDULE_FIELD_LABEL, 0.5)}
            />
            <Text style={styles.syncLine}>{SCHEDULE_SYNC_LINE()}</Text>
          </ScrollView>
        </View>
      </View>
      <ClassSheet
        form={
          sheet && {
            edited: sheet.edited,
            colourOf,
            onSave: (draft) =>
              change(
                sheet.edited ? withClassEdited(day, sheet.edited.id, draft) : withClassAdded(day, draft),
              ),
            onDelete: () => sheet.edited && change(withClassDeleted(day, sheet.edited.id)),
          }
        }
        onClose={closeSheet}
      />
    </GlobalBackground>
  );
}

/** Empty until they have been read. */
function useSavedSubjects(): readonly Subject[] {
  const [subjects, setSubjects] = useState<readonly Subject[]>([]);
  useEffect(() => {
    let mounted = true;
    void loadSelectedSubjects().then((saved) => {
      if (mounted) setSubjects(saved);
    });
    return () => {
      mounted = false;
    };
  }, []);
  return subjects;
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    page: { flex: 1 },
    back: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 10 },
    gap: { height: 14 },
    card: {
      flex: 1,
      marginTop: 10,
      marginHorizontal: 12,
      borderTopLeftRadius: 28,
      borderTopRightRadius: 28,
      borderWidth: 1,
      borderBottomWidth: 0,
      borderColor: theme.GLASS_BORDER,
      overflow: 'hidden',
      backgroundColor: theme.GLASS_A70,
      ...androidShadow(theme.SHADOW_SCHEDULE_CARD, 6, 0.07, 24),
    },
    timeline: { padding: 22 },
    head: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      alignItems: 'center',
      gap: 12,
      marginBottom: 22,
    },
    headLabel: {
      flexShrink: 1,
      fontSize: 12,
      fontWeight: '700',
      letterSpacing: 0.8,
      textTransform: 'uppercase',
      color: theme.SCHEDULE_HEAD_LABEL,
    },
    headCount: { fontSize: 13, fontWeight: '500', color: theme.SCHEDULE_HEAD_COUNT },
    syncLine: { marginTop: 34, fontSize: 13, lineHeight: 19, color: theme.SCHEDULE_FIELD_LABEL },
  }),
);
