import { useNavigation, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useStore } from '@/components/controls/useStore';
import { t } from '@/i18n';
import { userMessage } from '@/lib/backend/errors';
import { listTopics } from '@/lib/backend/topics';
import { subjectEntryParams } from '@/lib/chat/entry/subjectEntry';
import { topicEntryParams } from '@/lib/chat/entry/topicEntry';
import { showAlert } from '@/lib/controls/dialogs';
import { awaitedOpening, openLate } from '@/lib/controls/lateOpening';
import { type HubScreen, quickNotesTarget, type SidebarSelection } from '@/lib/layout/sidebar';
import { startQuickNote } from '@/lib/library/quickNoteStart';
import { QUICK_NOTES_ID, type Subject } from '@/lib/library/subjects/subjects';

export type ChatParams = Record<string, string>;

/** The wide chat, when it shows the sidebar as one of its columns. */
export interface SidebarHost {
  /** What to mark: the place of the open chat. */
  selection: SidebarSelection;
  /** Leaves the chat for the library, which shows that page. */
  openScreen: (screen: HubScreen) => void;
  /** Opens another chat in the chat screen itself. */
  openChat: (params: ChatParams, subjectId: string) => void;
  /** Hides the column. */
  close: () => void;
}

/** What the sidebar's controls do. A chat that is ready only after the sidebar has gone opens nothing. */
export function useSidebarActions(host: SidebarHost | undefined) {
  const router = useRouter();
  const navigation = useNavigation();
  const sidebarNewChatBusy = useStore(awaitedOpening) === 'new_chat';
  const mounted = useRef(false);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  function openChat(params: ChatParams, subjectId: string): void {
    if (host) host.openChat(params, subjectId);
    // The second tap of a fast finger would open the chat twice.
    else if (navigation.isFocused()) router.push({ pathname: '/chat', params });
  }

  const newChat = (): Promise<void> =>
    startQuickNote((params) => mounted.current && openChat(params, QUICK_NOTES_ID));

  async function openQuickNotes(): Promise<void> {
    try {
      await openLate(
        'quick_notes',
        () => listTopics(QUICK_NOTES_ID),
        (notes) => {
          if (!mounted.current) return;
          const target = quickNotesTarget(notes);
          if (target.kind === 'open') openChat(topicEntryParams(target.topic), QUICK_NOTES_ID);
          else void newChat();
        },
      );
    } catch (error) {
      if (mounted.current) showAlert(t('sidebar.notes_failed'), userMessage(error));
    }
  }

  async function openSubject({ id }: Subject): Promise<void> {
    const params = await subjectEntryParams(id);
    if (mounted.current) openChat(params, id);
  }

  function openSettings(): void {
    if (navigation.isFocused()) router.push('/settings');
  }

  return { newChat, sidebarNewChatBusy, openQuickNotes, openSubject, openSettings };
}
