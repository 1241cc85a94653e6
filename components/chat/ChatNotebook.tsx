import { useEffect, useState } from 'react';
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
