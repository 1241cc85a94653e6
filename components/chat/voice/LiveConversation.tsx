import { type ComponentProps, useEffect, useState } from 'react';
import { ActivityIndicator } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { useTheme } from '@/components/theme/ThemeProvider';
import type { SpeakBar } from '@/components/voice/SpeakBar';
import { t } from '@/i18n';
import { displayTopicTitle } from '@/lib/chat/entry/topicEntry';
import { showAlert } from '@/lib/controls/dialogs';
import { useChat } from '../ChatContext';

type Bar = (props: ComponentProps<typeof SpeakBar>) => ReturnType<typeof SpeakBar>;

/** The bar of a live conversation, in place of the composer. Its code loads with the first conversation. */
export function LiveConversation() {
  const { home, thread, live } = useChat();
  const { theme } = useTheme();
  const topicId = useStore(home.topicId);
  const conversationId = useStore(thread.id);
  const title = useStore(home.title);
  const [SpeakBar, setSpeakBar] = useState<Bar | null>(null);
  useEffect(() => {
    let shown = true;
    import('@/components/voice/SpeakBar').then(
      (loaded) => shown && setSpeakBar(() => loaded.SpeakBar),
      () => {
        if (!shown) return;
        live.close();
        showAlert(t('speak.cannot_start'));
      },
    );
    return () => {
      shown = false;
    };
  }, [live]);
  if (topicId === null || conversationId === null) return null;
  if (!SpeakBar) return <ActivityIndicator color={theme.ACCENT} style={{ height: 44 }} />;
  return (
    <SpeakBar
      topicId={topicId}
      conversationId={conversationId}
      topicTitle={title === '' ? t('chat.this_topic') : displayTopicTitle(title)}
      onTurns={live.said}
      onEnd={live.ended}
      interruptRef={live.interrupt}
    />
  );
}
