import { useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from '@/components/controls/useStore';
import { SidebarCard } from '@/components/library/sidebar/SidebarCard';
import { SidebarAvatar, SidebarNewChat } from '@/components/library/sidebar/SidebarFoot';
import type { SidebarHost } from '@/components/library/sidebar/useSidebarActions';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useSessionCheck } from '@/components/start/useSessionCheck';
import type { Topic } from '@/lib/backend/topics';
import { parseChatParams } from '@/lib/chat/topicEntry';
import { chatCardWidth } from '@/lib/layout/chatCard';
import { chatSidebarSelection } from '@/lib/layout/sidebar';
import { sidebarData, subscribeSidebar } from '@/lib/library/sidebar';
import { QUICK_NOTES_ID } from '@/lib/library/subjects';
import { parseFromRecording, sameSubjectStays } from '@/lib/panels/chatRoute';
import { newChatAction } from '@/lib/panels/panelActions';
import { ChatFrame } from './ChatFrame';
import { type ChatRouteParams, ChatScreen } from './ChatScreen';
import type { ChatActions, ChatShell } from './ChatShell';
import { useChatExits } from './useChatExits';
import { useChatSidebar } from './useChatSidebar';
import { useChatSubject, useSidebarData } from './useChatSubject';
import { useLastChat } from './useLastChat';

/** What the sidebar opened in place of the chat that the route had named. */
interface Reopened {
  turn: number;
  params: ChatRouteParams;
  subjectId: string;
}

const sidebarStore = { get: sidebarData, subscribe: subscribeSidebar };

/** The chat's route: what stands around one chat, and stays when another one is opened in its place. */
export function Chat() {
  useLanguageUpdates();
  useSessionCheck();
  const route = useLocalSearchParams<Record<string, string>>();
  const [reopened, setReopened] = useState<Reopened | null>(null);
  const turn = reopened?.turn ?? 0;
  const params = reopened?.params ?? route;
  const entry = parseChatParams(params);
  /** The topic that the chat of a subject has got; it counts for that chat alone. */
  const [created, setCreated] = useState<{ turn: number; topic: Topic } | null>(null);
  const newTopic = created?.turn === turn ? created.topic : null;
  const topicId = entry.topicId ?? newTopic?.id ?? null;
  const subject = useChatSubject(topicId, reopened?.subjectId ?? entry.subjectId ?? null);
  const onThreadShown = useLastChat({ turn, topicId, subjectId: subject.id });

  const { width } = useWindowDimensions();
  const { left, right } = useSafeAreaInsets();
  const panel = useChatSidebar(width);
  const { layout, show, hide, hideOverChat } = panel;
  const wide = layout !== 'phone';
  useSidebarData(wide);
  const email = useStore(sidebarStore).email;
  const fromRecordingId = parseFromRecording(route.fromRecording);
  const { goBack, leaveTo, openSettings } = useChatExits(fromRecordingId);
  const actions = useRef<ChatActions | null>(null);

  const reopen = useCallback(
    (next: ChatRouteParams, subjectId: string) =>
      setReopened((before) => ({ turn: (before?.turn ?? 0) + 1, params: next, subjectId })),
    [],
  );

  const columnWidth = chatCardWidth(width, layout, { sidebar: panel.shown, topics: false }, { left, right });
  const shell = useMemo<ChatShell>(
    () => ({
      goBack,
      fromRecordingId,
      subjectLabel: subject.label,
      subjectName: subject.name,
      subjectColour: subject.colour,
      panelDocked: wide,
      panelShown: panel.shown,
      openPanel: wide && !panel.shown ? show : null,
      columnWidth,
      onEdgeBlocked: () => {},
      actions,
      onTopicCreated: (topic) => setCreated({ turn, topic }),
      onThreadShown,
      onTopicWritten: () => {},
    }),
    [goBack, fromRecordingId, subject, wide, panel.shown, show, columnWidth, turn, onThreadShown],
  );

  const host: SidebarHost = {
    selection: chatSidebarSelection(subject.id, QUICK_NOTES_ID),
    openScreen: leaveTo,
    openChat(next, subjectId) {
      hideOverChat();
      const stays = sameSubjectStays(subjectId, subject.id, actions.current?.isEmpty() ?? false);
      if (!stays) reopen(next, subjectId);
    },
    close: hide,
  };

  function newChat(): void {
    hideOverChat();
    const action = newChatAction({ topicId, subjectId: subject.id }, subject.id);
    if (action.kind === 'subject_chat') reopen({ subjectId: action.subjectId }, action.subjectId);
    else if (action.kind === 'new_chat') actions.current?.startNewChat();
  }

  return (
    <ChatFrame
      layout={layout}
      sidebarShown={panel.shown}
      hideSidebar={hide}
      sidebar={wide && <SidebarCard host={host} />}
      barLeft={<SidebarAvatar email={email} onPress={openSettings} />}
      barRight={<SidebarNewChat busy={false} onPress={newChat} />}
    >
      <ChatScreen key={turn} params={params} shell={shell} />
    </ChatFrame>
  );
}
