import { useMemo } from 'react';
import { useStore } from '@/components/controls/useStore';
import { useTheme } from '@/components/theme/ThemeProvider';
import { sidebarData } from '@/lib/library/sidebar';
import { subjectLabel, type TitleMark, titleMark } from '@/lib/panels/chatHeader';
import type { PanelPlace } from '@/lib/panels/panelActions';
import { subjectTopics } from '@/lib/panels/panelList';
import type { PanelStore } from '@/lib/panels/panelStore';

export interface ChatSubject {
  id: string | null;
  name: string | null;
  /** What the header calls it. */
  label: string | null;
  colour: string | null;
  mark: TitleMark | null;
  topicCount: number;
}

/** The subject that the chat is in, as far as it is known. */
export function useChatSubject(store: PanelStore, { topicId, subjectId }: PanelPlace): ChatSubject {
  const { resolved } = useTheme();
  const { topics, subjects } = useStore(store);
  const found = useMemo(() => subjectTopics(topics, topicId, subjectId), [topics, topicId, subjectId]);
  const id = found.subjectId;
  // Uses the library's subjects until these have been read: otherwise the header would change a moment later.
  const subject = (subjects ?? sidebarData().subjects).find((known) => known.id === id);
  const name = subject?.name ?? null;
  const colour = subject?.color ?? null;
  const icon = subject?.icon ?? null;
  return {
    id,
    name,
    label: subjectLabel(id, name),
    colour,
    mark: useMemo(() => titleMark(id, icon, colour, resolved), [id, icon, colour, resolved]),
    topicCount: found.topics.length,
  };
}
