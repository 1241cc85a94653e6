import { useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { IconTile } from '@/components/controls/IconTile';
import { TopicPickerSheet } from '@/components/library/picker/TopicPickerSheet';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { AudioSummaryPanel } from '@/components/study/summary/AudioSummaryPanel';
import { AudioSummarySheet, type SummarySheetRequest } from '@/components/study/summary/AudioSummarySheet';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { parseBackendDate, relativeTime } from '@/i18n/dates';
import type { Recording } from '@/lib/backend/recordings';
import { displayTopicTitle } from '@/lib/chat/topicEntry';
import { transcriptHref } from '@/lib/recording/lessonAddress';
import { studyHeaderLine } from '@/lib/recording/lessonWords';
import { transcribeOffer } from '@/lib/recording/pageTranscribe';
import { SHARE_LABEL } from '@/lib/recording/shareWords';
import { askRow, type StudyRowState, topicRow, transcriptRow } from '@/lib/recording/studyRows';
import { autoPickTopic } from '@/lib/recording/topicPicker';
import { transcribeProgressLabel } from '@/lib/recording/transcribeWords';
import { METRIC_INK } from '@/lib/theme/iconTiles';
import { LessonPage, LessonTopRow, useLessonPageStyles } from '../LessonPage';
import LessonPlayer from '../LessonPlayer';
import { useRecorder } from '../RecorderProvider';
import { useBookmarks } from '../useBookmarks';
import type { LessonTranscripts } from '../useLessonTranscripts';
import { useRecordingShare } from '../useRecordingShare';
import { useTranscribing } from '../useTranscribing';
import { ActionRow } from './ActionRow';
import { useStudyActions } from './useStudyActions';
import { useStudyTranscription } from './useStudyTranscription';

interface StudyLessonProps {
  recording: Recording;
  listed: LessonTranscripts;
  /** The route's parameter that asks for the choice of a topic. */
  pickTopic: unknown;
}

/** The study page of a lesson that is there. */
export function StudyLesson({ recording, listed, pickTopic }: StudyLessonProps) {
  const shared = useLessonPageStyles();
  const styles = useStyles();
  const { theme } = useTheme();
  const openScreen = useOpenScreen();
  const refresh = useRecorder((recorder) => recorder.refresh);
  const { id, title, topic } = recording;
  const { transcripts } = listed;
  const hasTranscript = transcripts && transcripts.length > 0;

  const { flying, progress, failure } = useTranscribing(id);
  const { transcribe, ensureTranscript } = useStudyTranscription(recording, listed);
  const actions = useStudyActions(recording, ensureTranscript);
  const { asking, adding, deleting } = actions;
  const bookmarks = useBookmarks(recording);
  const share = useRecordingShare();
  const [dragging, setDragging] = useState(false);
  const [summaryRequest, setSummaryRequest] = useState<SummarySheetRequest | null>(null);
  /** Goes up when the sheet has tried to make a summary. */
  const [summaryVersion, setSummaryVersion] = useState(0);

  const picked = useRef(false);
  const pick = autoPickTopic({
    requested: pickTopic,
    alreadyRan: picked.current,
    recordingLoaded: true,
    transcriptsKnown: transcripts !== null,
  });
  useEffect(() => {
    if (!pick || picked.current) return;
    picked.current = true;
    actions.pressTopic();
  });

  const shownTopic = topic && { ...topic, title: displayTopicTitle(topic.title) };
  const offer = transcribeOffer(recording, false, transcripts);
  const tried = failure && relativeTime(new Date(failure.at).toISOString());
  /** What a chat or a topic waits for, while it is being made. */
  const first = (waits: boolean, state: StudyRowState): StudyRowState =>
    waits && flying ? { status: transcribeProgressLabel(progress), action: 'busy' } : state;

  return (
    <LessonPage
      dragging={dragging}
      overlays={
        <>
          {bookmarks.overlays}
          {share.overlay}
          <TopicPickerSheet visible={actions.picking} onClose={actions.stopPicking} onPick={actions.addTo} />
          <AudioSummarySheet
            request={summaryRequest}
            onClose={() => setSummaryRequest(null)}
            onStarted={() => setSummaryVersion((version) => version + 1)}
          />
        </>
      }
    >
      <LessonTopRow>
        {share.available && (
          <Pressable
            role="button"
            aria-label={SHARE_LABEL()}
            onPress={() => share.ask(recording, hasTranscript === true)}
            style={({ pressed }) => [styles.share, pressed && shared.pressed]}
          >
            <Glyph name="share" size={20} color={theme.ICON_CHROME} />
          </Pressable>
        )}
      </LessonTopRow>
      <View style={styles.head}>
        <IconTile glyph="sound-waves" ink={theme.RECORD_CORAL} size={64} radius={18} glyphSize={32} />
        <Text role="heading" numberOfLines={2} style={[shared.title, styles.centred]}>
          {title}
        </Text>
        <Text style={[shared.detail, styles.centred]}>
          {studyHeaderLine(recording, parseBackendDate(recording.created_at), new Date())}
        </Text>
      </View>
      <View style={[shared.card, shared.padded]}>
        <LessonPlayer recording={recording} variant="study" onDragging={setDragging} />
      </View>
      <View style={shared.card}>
        <ActionRow
          first
          glyph="file-text"
          ink={theme[METRIC_INK.transcribe]}
          name={t('tx.transcript')}
          state={transcriptRow({ offer, flying, progress, failure, tried })}
          onPress={() =>
            offer.action === 'open' ? openScreen(transcriptHref(recording)) : void transcribe()
          }
        />
        <AudioSummaryPanel
          recordingId={id}
          needsTranscript={hasTranscript === false}
          version={summaryVersion}
          onOpenSheet={(gate, replace) => setSummaryRequest({ recordingId: id, gate, replace })}
          onSummary={(summary) => {
            if (!summary || summary.status === 'transcribing') return;
            // Making it may have written the lesson out as well.
            void listed.read();
            void refresh();
          }}
        />
        <ActionRow
          glyph="question-bubble"
          ink={theme.ACCENT_INK}
          name={t('studypage.ask_quolo')}
          state={first(asking, askRow(hasTranscript, asking))}
          onPress={() => void actions.ask()}
        />
        <ActionRow
          glyph="folder"
          ink={theme.SETTINGS_GLYPH_STORAGE}
          name={t('studypage.add_to_topic')}
          state={first(adding, topicRow(shownTopic, hasTranscript, adding))}
          onPress={actions.pressTopic}
        />
      </View>
      <View style={[shared.card, shared.padded]}>{bookmarks.section}</View>
      <Pressable
        role="button"
        disabled={deleting}
        onPress={actions.askToDelete}
        style={({ pressed }) => [styles.delete, (pressed || deleting) && shared.pressed]}
      >
        <Text style={styles.deleteLabel}>{t('studypage.delete_recording')}</Text>
      </Pressable>
    </LessonPage>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    share: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
    head: { alignItems: 'center', marginTop: 4 },
    centred: { marginTop: 12, textAlign: 'center' },
    delete: {
      alignSelf: 'center',
      minHeight: 44,
      marginTop: 18,
      paddingHorizontal: 16,
      justifyContent: 'center',
    },
    deleteLabel: { fontSize: 16, fontWeight: '600', color: theme.DELETE_RED },
  }),
);
