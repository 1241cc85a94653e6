import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useSessionCheck } from '@/components/start/useSessionCheck';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { recordingIdFrom } from '@/lib/recording/study/lessonAddress';
import { recordingGone } from '@/lib/recording/transcript/pageTranscribe';
import { LessonPage, LessonTopRow, useLessonPageStyles } from '../LessonPage';
import { useRecorder } from '../RecorderProvider';
import { useLessonTranscripts } from '../useLessonTranscripts';
import { useNamedRecordings } from '../useNamedRecordings';
import { LoadFailure } from './LoadFailure';
import { TranscriptLesson } from './TranscriptLesson';

/** What was said in a lesson, to read and to listen to. */
export function TranscriptPage() {
  useLanguageUpdates();
  useSessionCheck();
  const id = recordingIdFrom(useLocalSearchParams().recordingId);
  const listed = useLessonTranscripts(id);
  const rows = useNamedRecordings();
  const recording = rows?.find((row) => row.id === id);
  const gone = id !== null && recordingGone(rows, id, listed.listError);
  const [dragging, setDragging] = useState(false);
  return (
    <LessonPage bar={<LessonTopRow />} dragging={dragging}>
      {recording ? (
        <TranscriptLesson
          key={recording.id}
          recording={recording}
          gone={gone}
          listed={listed}
          onDragging={setDragging}
        />
      ) : (
        <NoLesson named={id !== null} gone={gone} />
      )}
    </LessonPage>
  );
}

/** Shown while the lesson isn't there. `named`: the page's address names one. */
function NoLesson({ named, gone }: { named: boolean; gone: boolean }) {
  const styles = useLessonPageStyles();
  const { theme } = useTheme();
  const loadError = useRecorder((recorder) => recorder.loadError);
  const refresh = useRecorder((recorder) => recorder.refresh);
  if (named && !gone) {
    return loadError === null ? (
      <ActivityIndicator color={theme.STATE_DETAIL} style={styles.waiting} />
    ) : (
      <LoadFailure message={loadError} onRetry={() => void refresh()} />
    );
  }
  return (
    <View>
      <Text role="heading" style={styles.title}>
        {t(named ? 'txpage.gone_title' : 'txpage.not_found')}
      </Text>
      <Text style={styles.detail}>{t(named ? 'txpage.gone' : 'txpage.bad_link')}</Text>
    </View>
  );
}
