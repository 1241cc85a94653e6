import { useMemo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useStore } from '@/components/controls/useStore';
import { TopicPickerSheet } from '@/components/library/picker/TopicPickerSheet';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { t } from '@/i18n';
import { disconnectGoogle, getClassroomCourses, setClassroomCourses } from '@/lib/backend/google';
import type { Topic } from '@/lib/backend/topics';
import { displayTopicTitle, topicChatParams } from '@/lib/chat/topicEntry';
import { attachmentKey, isSchoolBlock, toggleCourse } from '@/lib/connectors/classroom';
import { runGoogleConnect } from '@/lib/connectors/connectOnline';
import { googleOnline, googleRowState } from '@/lib/connectors/connectorRows';
import { capabilities, connectorName, disconnectNote } from '@/lib/connectors/connectorWords';
import type { ClassroomAttachment, ClassroomCourse, GoogleStatus } from '@/lib/connectors/googleReplies';
import { googleStore } from '@/lib/connectors/googleStore';
import { codeOf, googleErrorWords } from '@/lib/connectors/onlineWords';
import { showAlert } from '@/lib/controls/dialogs';
import { askDisconnect } from './askDisconnect';
import { DisconnectLink, SoftButton } from './ConnectorButtons';
import { CapabilityCard, Card } from './ConnectorCards';
import { ConnectorPage } from './ConnectorPage';
import { DetailLabel, Explain } from './ConnectorTexts';
import { CoursePostsSection } from './CoursePostsSection';
import { ConnectFooter, ListSpinner, OnlineHero } from './OnlineParts';
import { SwitchCard } from './SwitchCard';
import { shareWithSchool } from './shareWithSchool';
import { type ConnectorLook, useConnectorLook } from './useConnectorLook';
import { useCoursePosts } from './useCoursePosts';
import { useOneAtATime } from './useOneAtATime';
import { useServiceList } from './useServiceList';

const NAME = () => connectorName('classroom');

interface ClassroomConnectorPageProps {
  insetsTop: number;
  insetsBottom: number;
}

/** Google Classroom's page: the student's courses, and what their teachers posted. */
export function ClassroomConnectorPage({ insetsTop, insetsBottom }: ClassroomConnectorPageProps) {
  const look = useConnectorLook();
  const { c, f } = look;
  const name = NAME();
  const status = useStore(googleStore);
  const online = googleOnline(status, 'classroom');
  const state = googleRowState(status, 'classroom');
  const [schoolBlock, setSchoolBlock] = useState(false);
  const { posts, read: readPosts, forget: forgetPosts } = useCoursePosts();
  const courses = useServiceList<GoogleStatus, ClassroomCourse>(
    useMemo(
      () => ({
        store: googleStore,
        isConnected: (known) => googleRowState(known, 'classroom') === 'connected',
        ask: getClassroomCourses,
        lostCode: 'google_reconnect',
        onRead(rows) {
          setSchoolBlock(false);
          for (const { id, on } of rows) if (on) void readPosts(id);
        },
        onFailure(code) {
          if (isSchoolBlock(code)) setSchoolBlock(true);
        },
      }),
      [readPosts],
    ),
  );

  async function takeConnection() {
    const connection = await runGoogleConnect('classroom');
    if (connection.outcome === 'connected') {
      courses.show(null);
      await courses.read();
    } else if (connection.outcome === 'denied') showAlert(name, t('google.denied'));
    else if (connection.outcome === 'failed') showAlert(name, googleErrorWords(connection.detail));
    else setSchoolBlock(true);
  }

  const [busy, connect] = useOneAtATime(async () => {
    setSchoolBlock(false);
    await takeConnection().catch(() => showAlert(name, googleErrorWords()));
    void googleStore.refresh();
  });

  async function toggle(id: string, on: boolean) {
    const { rows } = courses;
    if (!rows) return;
    const changed = toggleCourse(rows, id, on);
    courses.show(changed);
    if (on) void readPosts(id);
    try {
      await setClassroomCourses(changed.filter((course) => course.on).map((course) => course.id));
    } catch (error) {
      courses.show(rows);
      showAlert(name, googleErrorWords(codeOf(error)));
    }
  }

  async function leave() {
    try {
      googleStore.set(await disconnectGoogle('classroom'));
    } catch {
      showAlert(name, googleErrorWords());
    }
    courses.show(null);
    forgetPosts();
    void googleStore.refresh();
  }

  const lost = state === 'reconnect';
  const adder = useAttachmentAdding();
  return (
    <ConnectorPage
      insetsTop={insetsTop}
      insetsBottom={insetsBottom}
      footer={
        online && state !== 'connected' ? (
          <ConnectFooter
            line={t(lost ? 'google.reconnect_line' : 'google.connect_line.classroom')}
            warns={lost}
            button={t(lost ? 'google.reconnect_named' : 'connectors.connect_named', { name })}
            busy={busy}
            onPress={connect}
            c={c}
            f={f}
          />
        ) : null
      }
      c={c}
      f={f}
    >
      <OnlineHero
        id="classroom"
        state={online ? state : 'soon'}
        joinTitle={t('connectors.connect_named', { name })}
        account={status?.classroom.email ?? t('google.status_connected_plain')}
        lost={t('google.status_reconnect')}
        look={look}
      />
      {schoolBlock && <SchoolBlockCard c={c} f={f} />}
      <DetailLabel first text={t('connectors.can_do')} c={c} f={f} />
      <CapabilityCard items={capabilities('classroom')} c={c} f={f} />
      {!online && <Explain text={t('google.off')} c={c} f={f} />}
      {state === 'connected' && (
        <>
          <DetailLabel text={t('classroom.courses')} c={c} f={f} />
          <Courses
            courses={courses.rows}
            failed={courses.failed}
            explained={schoolBlock}
            onToggle={toggle}
            c={c}
            f={f}
          />
          <Explain text={t('classroom.explain')} c={c} f={f} />
          {courses.rows
            ?.filter(({ on }) => on)
            .map((course) => (
              <CoursePostsSection
                key={course.id}
                name={course.name}
                posts={posts[course.id]}
                onRetry={() => void readPosts(course.id)}
                adding={adder.adding}
                onAdd={adder.choose}
                c={c}
                f={f}
              />
            ))}
        </>
      )}
      {state !== 'connect' && (
        <DisconnectLink
          name={name}
          note={disconnectNote('classroom')}
          onPress={() => askDisconnect(name, t('google.disconnect_body.classroom'), leave)}
          c={c}
          f={f}
        />
      )}
      <TopicPickerSheet
        visible={adder.chosen !== null}
        onClose={() => adder.choose(null)}
        onPick={(topic) => void adder.addTo(topic)}
      />
    </ConnectorPage>
  );
}

/** The attachment whose topic is being picked, and the one that is being added. */
function useAttachmentAdding() {
  const openScreen = useOpenScreen();
  const [chosen, choose] = useState<ClassroomAttachment | null>(null);
  const [adding, setAdding] = useState<string | null>(null);

  async function addTo(topic: Topic) {
    choose(null);
    if (!chosen) return;
    setAdding(attachmentKey(chosen));
    // Most visits to the page add nothing, and the road of a document is long.
    const { addAttachmentToTopic } = await import('@/lib/connectors/classroomMaterials');
    const result = await addAttachmentToTopic(topic.id, chosen);
    setAdding(null);
    if (result.outcome === 'failed') showAlert(chosen.title || NAME(), result.message);
    if (result.outcome !== 'added') return;
    const added = t('classroom.added', { topic: displayTopicTitle(topic.title) });
    showAlert(t('classroom.added_title'), added, [
      { text: t('common.ok'), style: 'cancel' },
      {
        text: t('classroom.open_topic'),
        onPress: () => openScreen({ pathname: '/chat', params: topicChatParams(topic) }),
      },
    ]);
  }
  return { chosen, choose, adding, addTo };
}

type Look = Pick<ConnectorLook, 'c' | 'f'>;

/** What to do when a school doesn't let the app in. */
const SchoolBlockCard = ({ c, f }: Look) => (
  <Card c={c} style={styles.block}>
    <Text style={[f(15.5, '700'), { color: c.amberInk }]}>{t('classroom.blocked_title')}</Text>
    <Text style={[f(14, '400', 20), { color: c.sub }]}>{t('classroom.blocked')}</Text>
    <SoftButton
      label={t('classroom.share_admin')}
      icon={<Glyph name="share-2" size={16} color={c.accent} />}
      onPress={shareWithSchool}
      c={c}
      f={f}
    />
  </Card>
);

interface CoursesProps extends Look {
  courses: readonly ClassroomCourse[] | null;
  failed: boolean;
  /** The page says already why they can't be read. */
  explained: boolean;
  onToggle: (id: string, on: boolean) => void;
}

function Courses({ courses, failed, explained, onToggle, c, f }: CoursesProps) {
  if (failed) return explained ? null : <Explain text={t('connectors.read_failed')} c={c} f={f} />;
  if (!courses) return <ListSpinner c={c} />;
  if (courses.length === 0) return <Explain text={t('classroom.no_courses')} c={c} f={f} />;
  const rows = courses.map(({ id, name, section, on }) => ({ id, title: name, sub: section, on }));
  return <SwitchCard rows={rows} onChange={onToggle} c={c} f={f} />;
}

const styles = StyleSheet.create({ block: { gap: 10, marginTop: 22, padding: 16 } });
