import { onAccountChange } from '../account/activeAccount';
import { createStore } from '../controls/store';
import type { Subject } from './subjects/subjects';

/** What the sidebar shows, handed over by whichever screen has loaded it. */
export interface SidebarData {
  /** In the order in which the library shows them. */
  subjects: readonly Subject[];
  /** Topics by subject id; null until they have been read. */
  counts: Readonly<Record<string, number>> | null;
  email: string | null;
}

const emptySidebar = (): SidebarData => ({ subjects: [], counts: null, email: null });

const sidebar = createStore(emptySidebar());

export const sidebarData = sidebar.get;
export const subscribeSidebar = sidebar.subscribe;

/** Parts that are missing or null stay as they are. */
export function publishSidebar(parts: { [Part in keyof SidebarData]?: SidebarData[Part] | null }): void {
  const held = sidebar.get();
  const next: SidebarData = {
    subjects: parts.subjects ?? held.subjects,
    counts: parts.counts ?? held.counts,
    email: parts.email ?? held.email,
  };
  if (next.subjects === held.subjects && next.counts === held.counts && next.email === held.email) return;
  sidebar.set(next);
}

export function countTopics(topics: readonly { subject_id: string }[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const { subject_id } of topics) counts[subject_id] = (counts[subject_id] ?? 0) + 1;
  return counts;
}

export function publishTopicCounts(topics: readonly { subject_id: string }[]): void {
  const counts = countTopics(topics);
  const held = sidebar.get().counts;
  const ids = Object.keys(counts);
  if (held && ids.length === Object.keys(held).length && ids.every((id) => counts[id] === held[id])) return;
  publishSidebar({ counts });
}

/** Takes over new names, colours and icons. Which subjects there are, and their order, is the library's business. */
export function publishSubjectDetails(subjects: readonly Subject[]): void {
  let changed = false;
  const next = sidebar.get().subjects.map((held) => {
    const given = subjects.find(({ id }) => id === held.id);
    if (!given || (given.name === held.name && given.color === held.color && given.icon === held.icon)) {
      return held;
    }
    changed = true;
    return { ...held, name: given.name, color: given.color, icon: given.icon };
  });
  if (changed) publishSidebar({ subjects: next });
}

let scrollOffset = 0;

/** The sidebar's last scroll offset in points, so that it opens where the student left it. */
export const sidebarScroll = {
  get: (): number => scrollOffset,
  set(offset: number): void {
    scrollOffset = offset;
  },
};

export function clearSidebar(): void {
  sidebar.set(emptySidebar());
  scrollOffset = 0;
}

onAccountChange(clearSidebar);
