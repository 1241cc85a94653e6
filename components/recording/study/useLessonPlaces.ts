import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { userMessage } from '@/lib/backend/errors';
import { addRecordingToTopic, type Recording, removeLessonRecording } from '@/lib/backend/recordings';
import { listAllTopics, type Topic } from '@/lib/backend/topics';
import { displayTopicTitle, topicEntryParams } from '@/lib/chat/entry/topicEntry';
import { showAlert } from '@/lib/controls/dialogs';
import { makeLessonChat } from '@/lib/recording/study/askAboutLesson';
import { useRecorder } from '../RecorderProvider';

/**
 * Brings a lesson into a chat or a topic. `ensureTranscript` makes the transcript that these need, and says whether there
 * is one.
 */
export function useLessonPlaces(recording: Recording, ensureTranscript: () => Promise<boolean>) {
  const router = useRouter();
  const refresh = useRecorder((recorder) => recorder.refresh);
  const [asking, setAsking] = useState(false);
  const [adding, setAdding] = useState(false);
  const [picking, setPicking] = useState(false);
  const { id, topic } = recording;

  const askRuns = useRef(false);
  async function askQuolo(): Promise<void> {
    if (askRuns.current) return;
    askRuns.current = true;
    const sameAccount = noteAccount();
    setAsking(true);
    try {
      if ((await ensureTranscript()) && sameAccount()) {
        const params = await makeLessonChat(recording);
        if (sameAccount()) router.push({ pathname: '/chat', params });
      }
    } catch (error) {
      if (sameAccount()) showAlert(t('studypage.open_chat_failed'), userMessage(error));
    }
    askRuns.current = false;
    setAsking(false);
  }

  /** The lesson's topic becomes another one, or none. */
  async function changeTopic(failure: string, change: () => Promise<void>): Promise<void> {
    const sameAccount = noteAccount();
    setAdding(true);
    try {
      await change();
    } catch (error) {
      if (sameAccount()) showAlert(failure, userMessage(error));
    }
    setAdding(false);
  }

  function addTo(picked: Topic): void {
    setPicking(false);
    void changeTopic(t('studypage.add_failed'), async () => {
      const sameAccount = noteAccount();
      if (!(await ensureTranscript()) || !sameAccount()) return;
      await addRecordingToTopic(id, picked.id);
      await refresh();
    });
  }

  const removeFromTopic = (topicId: number) =>
    changeTopic(t('studypage.remove_failed'), async () => {
      await removeLessonRecording(topicId, id);
      await refresh();
    });

  async function openTopic(topicId: number): Promise<void> {
    const sameAccount = noteAccount();
    const fail = (message: string) => sameAccount() && showAlert(t('studypage.open_topic_failed'), message);
    try {
      const found = (await listAllTopics()).find((listed) => listed.id === topicId);
      if (!found) return void fail(t('studypage.topic_gone'));
      if (!sameAccount()) return;
      router.push({ pathname: '/chat', params: { ...topicEntryParams(found), fromRecording: String(id) } });
    } catch (error) {
      fail(userMessage(error));
    }
  }

  function onTopicPress(): void {
    if (!topic) {
      setPicking(true);
      return;
    }
    const title = displayTopicTitle(topic.title);
    const cancel = { text: t('common.cancel'), style: 'cancel' } as const;
    const askToRemove = () =>
      showAlert(t('studypage.remove_title', { title }), t('studypage.remove_body'), [
        cancel,
        { text: t('studypage.remove'), style: 'destructive', onPress: () => void removeFromTopic(topic.id) },
      ]);
    showAlert(t('studypage.in_topic', { title }), '', [
      { text: t('studypage.open_topic'), onPress: () => void openTopic(topic.id) },
      { text: t('studypage.remove_from_topic'), style: 'destructive', onPress: askToRemove },
      cancel,
    ]);
  }

  return {
    asking,
    askQuolo,
    adding,
    onTopicPress,
    /** The topic picker is open. */
    picking,
    stopPicking: () => setPicking(false),
    addTo,
  };
}
