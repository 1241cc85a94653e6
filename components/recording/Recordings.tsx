import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Glyph } from '@/components/controls/Glyph';
import { backOrHome } from '@/components/library/hub/backOrHome';
import { HeaderWatermark } from '@/components/library/hub/HeaderWatermark';
import { useHubHeaderStyles } from '@/components/library/hub/hubHeaderStyles';
import { LibraryBackPill } from '@/components/library/hub/LibraryBackPill';
import { useHubPage } from '@/components/library/hub/useHubPage';
import { useSidebarLayout } from '@/components/library/useSidebarLayout';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useCrashCrumbs } from '@/components/start/useCrashCrumbs';
import { useSessionCheck } from '@/components/start/useSessionCheck';
import { createThemedStyles, GlobalBackground, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { groupByDate } from '@/i18n/dateGroups';
import { parseBackendDate } from '@/i18n/dates';
import type { Recording } from '@/lib/backend/recordings';
import { showAlert } from '@/lib/controls/dialogs';
import { lessonsHeaderLine } from '@/lib/recording/lessonWords';
import { recordingRow } from '@/lib/recording/recordingRow';
import { mergePendingRows } from '@/lib/recording/recordingsList';
import { recordingFailureMessage } from '@/lib/recording/recordingWords';
import { ClosedRecording } from './ClosedRecording';
import { OpenRecording } from './OpenRecording';
import { RecordCard } from './RecordCard';
import { useRecorder } from './RecorderProvider';
import { RecordingGroup } from './RecordingGroup';
import { RecordingMenus } from './RecordingMenus';
import { useRowMotion } from './rowMotion';
import { useBookmarks } from './useBookmarks';
import { useRecordingActions } from './useRecordingActions';

/** Where a student records lessons and finds all of them. */
export function Recordings() {
  useLanguageUpdates();
  useSessionCheck();
  const crumb = useCrashCrumbs('recordings');
  const header = useHubHeaderStyles();
  const styles = useStyles();
  const { theme } = useTheme();
  const router = useRouter();
  const { showBack } = useHubPage('recordings');
  const { pad, insets } = useSidebarLayout();
  const motion = useRowMotion();

  const refresh = useRecorder((recorder) => recorder.refresh);
  useFocusEffect(
    useCallback(() => {
      void refresh();
    }, [refresh]),
  );
  const { list, upload } = useMergedRows();
  const openId = useRecorder((recorder) => recorder.openId);
  const openingId = useRecorder((recorder) => recorder.opening);
  const cellState = useRecorder((recorder) => recorder.cellState);
  const uploadProgress = useRecorder((recorder) => recorder.uploadProgress);
  const capturing = useRecorder((recorder) => recorder.phase !== 'idle');
  const offline = useRecorder((recorder) => recorder.offline);
  const loadError = useRecorder((recorder) => recorder.loadError);
  const openPlayback = useRecorder((recorder) => recorder.openPlayback);
  const closePlayback = useRecorder((recorder) => recorder.closePlayback);
  const retryUpload = useRecorder((recorder) => recorder.retryUpload);

  /** A finger is on the open lesson's track. */
  const [scrubbing, setScrubbing] = useState(false);
  const openAtFirst = useOpenAtFirst(openId);
  const open = list?.find(({ id }) => id === openId) ?? null;
  const bookmarks = useBookmarks(open);
  const now = new Date();
  const rowOf = (recording: Recording, busyId: number | null) =>
    recordingRow(recording, { upload, uploadProgress, cellState, openingId, busyId }, now);
  const actions = useRecordingActions((recording, busyId) => rowOf(recording, busyId).doors, crumb);

  function explainFailure(recording: Recording): void {
    showAlert(recording.title, recordingFailureMessage(recording.failure_code), [
      { text: t('common.close'), style: 'cancel' },
      { text: t('common.delete'), style: 'destructive', onPress: () => actions.askDelete(recording) },
    ]);
  }

  function renderRow(recording: Recording) {
    const { id, status } = recording;
    const row = rowOf(recording, actions.busyId);
    if (id === openId) {
      return (
        <OpenRecording
          recording={recording}
          row={row}
          animated={id !== openAtFirst}
          bookmarks={bookmarks.section}
          moreRef={actions.moreButtonOf(id)}
          onMore={() => actions.moreMenu.open(recording)}
          onClose={() => {
            crumb('close-row', String(id));
            closePlayback();
          }}
          onDragging={(dragging) => {
            crumb('scrub', dragging ? 'down' : 'up');
            setScrubbing(dragging);
          }}
        />
      );
    }
    return (
      <ClosedRecording
        recording={recording}
        row={row}
        menu={actions.heldMenu}
        lineRef={actions.lineOf(id)}
        onPress={() => {
          crumb('tap-row', `${id} ${status} ${row.upload?.state ?? ''}`);
          if (row.tap === 'upload' && row.upload) retryUpload(row.upload.localId);
          if (row.tap === 'explain') explainFailure(recording);
          if (row.tap === 'open') void openPlayback(recording);
        }}
      />
    );
  }

  const groups = list ? groupByDate(list, ({ created_at }) => parseBackendDate(created_at), now) : [];
  return (
    <GlobalBackground>
      <View
        style={[
          styles.page,
          { paddingTop: insets.top, paddingLeft: pad || insets.left, paddingRight: insets.right },
        ]}
      >
        <View style={header.header}>
          <HeaderWatermark
            tint={theme.RECORD_CORAL}
            topInset={insets.top}
            glyph={(color, size) => <Glyph name="sound-waves" size={size} color={color} />}
          />
          {showBack && <LibraryBackPill onPress={() => backOrHome(router)} />}
          <Text role="heading" style={header.title}>
            {t('recs.title')}
          </Text>
          <Text style={[header.count, styles.count]}>{list ? lessonsHeaderLine(list) : ' '}</Text>
        </View>
        <ScrollView
          scrollEnabled={!scrubbing}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.content, { paddingBottom: insets.bottom + 40 }]}
        >
          <RecordCard />
          {offline && (
            <Animated.View {...motion} role="alert" style={styles.offline}>
              <Glyph name="wifi-off" size={18} color={theme.TEXT_PRIMARY} />
              <Text style={styles.offlineText}>{t('recs.offline_banner')}</Text>
            </Animated.View>
          )}
          {!list && <ActivityIndicator color={theme.STATE_DETAIL} style={styles.waiting} />}
          {list?.length === 0 && (
            <View style={styles.empty}>
              <Text style={styles.emptyTitle}>{t('recs.empty_title')}</Text>
              <Text style={styles.emptyDetail}>{t('recs.empty_detail')}</Text>
            </View>
          )}
          <View style={capturing && styles.behind}>
            {groups.map(({ key, label, items }, index) => (
              <View key={key}>
                <Animated.Text
                  layout={motion.layout}
                  role="heading"
                  style={[styles.group, { marginTop: index === 0 ? 22 : 14 }]}
                >
                  {label}
                </Animated.Text>
                <RecordingGroup
                  recordings={items}
                  liftedId={actions.heldMenu.opened?.id ?? null}
                  renderRow={renderRow}
                />
              </View>
            ))}
          </View>
          {loadError !== null && !offline && (
            <Animated.Text layout={motion.layout} numberOfLines={2} style={styles.loadError}>
              {loadError}
            </Animated.Text>
          )}
        </ScrollView>
      </View>
      {bookmarks.overlays}
      <RecordingMenus actions={actions} />
    </GlobalBackground>
  );
}

/** The backend's recordings and those that wait on the phone; null until there is something to list. */
function useMergedRows() {
  const rows = useRecorder((recorder) => recorder.rows);
  const pending = useRecorder((recorder) => recorder.pending);
  return useMemo(() => {
    const merged = mergePendingRows(rows ?? [], pending, t('recs.new_recording'), parseBackendDate);
    return { list: rows || pending.length > 0 ? merged.rows : null, upload: merged.upload };
  }, [rows, pending]);
}

/** The lesson that was open when the screen appeared, until another one is opened or it is closed. */
function useOpenAtFirst(openId: number | null): number | null {
  const [first, setFirst] = useState(openId);
  if (first !== null && first !== openId) setFirst(null);
  return first;
}

const useStyles = createThemedStyles((theme) => {
  const quiet = { fontSize: 13, color: theme.STATE_DETAIL, textAlign: 'center' } as const;
  return StyleSheet.create({
    page: { flex: 1 },
    count: { marginTop: 5 },
    content: { paddingHorizontal: 16 },
    offline: {
      marginTop: 14,
      padding: 14,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      borderRadius: 16,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.GLASS_FILL,
    },
    offlineText: { flex: 1, fontSize: 14, lineHeight: 20, color: theme.TEXT_PRIMARY },
    waiting: { marginTop: 40 },
    empty: { marginTop: 40, paddingHorizontal: 24, gap: 6 },
    emptyTitle: { fontSize: 17, fontWeight: '600', textAlign: 'center', color: theme.TEXT_PRIMARY },
    emptyDetail: { ...quiet, fontSize: 14, lineHeight: 20 },
    behind: { opacity: 0.4 },
    group: { marginBottom: 10, fontSize: 20, fontWeight: '700', color: theme.TEXT_PRIMARY_ALT },
    loadError: { ...quiet, marginTop: 14 },
  });
});
