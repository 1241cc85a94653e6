import { useCallback, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { chatColumns } from '@/lib/layout/layoutClass';
import { sidebarChoice } from '@/lib/panels/columnChoices';

/** Whether the sidebar shows: beside the chat as the student chose for good, over it only while it is needed. */
export function useChatSidebar(windowWidth: number) {
  const layout = chatColumns(windowWidth);
  const chosen = useStore(sidebarChoice);
  const [openOver, setOpenOver] = useState(false);
  if (layout !== 'overlay' && openOver) setOpenOver(false);
  const shown = layout === 'three' ? chosen : layout === 'overlay' && openOver;

  const choose = useCallback(
    (next: boolean) => (layout === 'three' ? sidebarChoice.choose(next) : setOpenOver(next)),
    [layout],
  );
  return {
    layout,
    shown,
    show: useCallback(() => choose(true), [choose]),
    hide: useCallback(() => choose(false), [choose]),
    /** After the sidebar was used where it hides the chat. */
    hideOverChat: useCallback(() => setOpenOver(false), []),
  };
}
