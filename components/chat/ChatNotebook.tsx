import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { userMessage } from '@/lib/backend/errors';
import { showAlert } from '@/lib/controls/dialogs';
import { transitionGate } from '@/lib/layout/transitionGate';
import { useChat } from './ChatContext';

type Sheet = typeof import('./ChatNotebookSheet').ChatNotebookSheet;

/** The chat's place for its topic's notebook, whose code comes once the chat stands: so it opens at once. */
export function ChatNotebook({ subjectName }: { subjectName: string | null }) {
  const chat = useChat();
  const topicId = useStore(chat.home.topicId);
  const asked = useStore(chat.notebookAsked);
  const [Loaded, setLoaded] = useState<Sheet | null>(null);
  useEffect(() => {
    if (Loaded) return;
    let wanted = true;
    const load = () =>
      import('./ChatNotebookSheet').then(
        ({ ChatNotebookSheet }) => wanted && setLoaded(() => ChatNotebookSheet),
        // Without a connection a browser may not have it yet. The next press tries again.
        (error) => wanted && asked > 0 && showAlert(userMessage(error)),
      );
    const cancel = transitionGate.whenSettled(() => void load());
    return () => {
      wanted = false;
      cancel();
    };
  }, [Loaded, asked]);
  return Loaded && topicId !== null && <Loaded topicId={topicId} asked={asked} subjectName={subjectName} />;
}

/** The chat itself. While the notebook lies over it, a screen reader stays with the notebook. */
export function BehindNotebook({ children }: { children: ReactNode }) {
  const covered = useStore(useChat().notebookShown);
  return (
    <View importantForAccessibility={covered ? 'no-hide-descendants' : 'auto'} style={styles.chat}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ chat: { flex: 1 } });
