import { type ReactElement, type RefObject, useMemo } from 'react';
import { SidebarCard } from '@/components/library/sidebar/SidebarCard';
import type { SidebarHost } from '@/components/library/sidebar/useSidebarActions';
import type { WideChat } from '@/components/panels/useWideChat';
import { chatSidebarSelection } from '@/lib/layout/sidebar';
import { QUICK_NOTES_ID } from '@/lib/library/subjects/subjects';
import { sameSubjectStays } from '@/lib/panels/chatRoute';
import type { ChatActions } from './ChatShell';
import type { ChatVisit } from './useChatVisit';

interface HostedSidebarOptions {
  /** The chat's subject. */
  subjectId: string | null;
  wide: WideChat;
  actions: RefObject<ChatActions | null>;
  reopen: ChatVisit['reopen'];
  leaveTo: SidebarHost['openScreen'];
}

/**
 * The library's sidebar beside the chat, which opens other chats in the place of this one. The same element for as long
 * as nothing in it changes: it may hold hundreds of subjects.
 */
export function useHostedSidebar(options: HostedSidebarOptions): ReactElement {
  const { subjectId, wide, actions, reopen, leaveTo } = options;
  const { dismiss, press } = wide;
  return useMemo(() => {
    const host: SidebarHost = {
      selection: chatSidebarSelection(subjectId, QUICK_NOTES_ID),
      openScreen: leaveTo,
      openChat(params, chosenId) {
        dismiss();
        const stays = sameSubjectStays(chosenId, subjectId, actions.current?.isEmpty() ?? false);
        if (!stays) reopen(params, chosenId);
      },
      close: () => press('sidebarHide'),
    };
    return <SidebarCard host={host} />;
  }, [subjectId, dismiss, press, actions, reopen, leaveTo]);
}
