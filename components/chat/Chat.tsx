import { useLocalSearchParams, useRouter } from 'expo-router';
import { useMemo, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { parseFromRecording } from '@/lib/panels/chatRoute';
import { type ChatRouteParams, ChatScreen } from './ChatScreen';
import type { ChatActions, ChatShell } from './ChatShell';

/** The chat's route: what stands around one chat, and stays when another one is opened in its place. */
export function Chat() {
  const route = useLocalSearchParams<Record<string, string>>();
  const router = useRouter();
  const { width } = useWindowDimensions();
  const actions = useRef<ChatActions | null>(null);
  const [reopened] = useState<{ turn: number; params: ChatRouteParams } | null>(null);
  const fromRecordingId = parseFromRecording(route.fromRecording);
  const shell = useMemo<ChatShell>(
    () => ({
      goBack: () => router.dismissTo('/library'),
      fromRecordingId,
      subjectLabel: null,
      subjectName: null,
      subjectColour: null,
      panelDocked: false,
      panelShown: false,
      openPanel: null,
      columnWidth: width,
      onEdgeBlocked: () => {},
      actions,
      onTopicCreated: () => {},
      onThreadShown: () => {},
      onTopicWritten: () => {},
    }),
    [router, fromRecordingId, width],
  );
  return <ChatScreen key={reopened?.turn ?? 0} params={reopened?.params ?? route} shell={shell} />;
}
