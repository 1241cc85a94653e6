import { useEffect, useMemo, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { getMe } from '@/lib/backend/account';
import { getTopic, listAllTopics } from '@/lib/backend/topics';
import { transitionGate } from '@/lib/layout/transitionGate';
import {
  publishSidebar,
  publishTopicCounts,
  type SidebarData,
  sidebarData,
  subscribeSidebar,
} from '@/lib/library/sidebar';
import { loadSelectedSubjects } from '@/lib/library/subjectStore';
import { QUICK_NOTES_ID, QUICK_NOTES_LABEL } from '@/lib/library/subjects';

export interface ChatSubject {
  id: string | null;
  name: string | null;
  /** What the header calls it. */
  label: string | null;
  colour: string | null;
}

const sidebar = { get: sidebarData, subscribe: subscribeSidebar };

/** The subject that the chat is in, as far as it is known: a topic's own is asked for when the route doesn't name it. */
export function useChatSubject(topicId: number | null, given: string | null): ChatSubject {
  const [found, setFound] = useState<{ topicId: number; subjectId: string } | null>(null);
  useEffect(() => {
    if (topicId === null || given !== null) return;
    let wanted = true;
    getTopic(topicId).then(
      ({ subject_id }) => wanted && setFound({ topicId, subjectId: subject_id }),
      () => {}, // the header says less, and the chat works as well
    );
    return () => {
      wanted = false;
    };
  }, [topicId, given]);
  const id = given ?? (found?.topicId === topicId ? found.subjectId : null);
  const { subjects } = useStore<SidebarData>(sidebar);
  return useMemo(() => {
    const subject = subjects.find((known) => known.id === id);
    const name = subject?.name ?? null;
    return {
      id,
      name,
      label: id === QUICK_NOTES_ID ? QUICK_NOTES_LABEL() : name,
      colour: subject?.color ?? null,
    };
  }, [id, subjects]);
}

/** Fills what the library usually has filled, for a chat that was opened without it. */
export function useSidebarData(wide: boolean): void {
  useEffect(() => {
    if (sidebarData().subjects.length > 0) return;
    loadSelectedSubjects().then((subjects) => publishSidebar({ subjects }));
  }, []);
  useEffect(() => {
    if (!wide || sidebarData().email !== null) return;
    // Without them the sidebar shows no figures and no letter.
    getMe().then(
      ({ email }) => publishSidebar({ email }),
      () => {},
    );
    listAllTopics().then(
      (topics) => transitionGate.whenSettled(() => publishTopicCounts(topics)),
      () => {},
    );
  }, [wide]);
}
