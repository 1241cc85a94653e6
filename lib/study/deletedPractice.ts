import { createStore } from '@/lib/controls/store';

/** The ids of the practice items that are known to be gone, for whoever still lists them. */
export const deletedPractice = createStore<ReadonlySet<number>>(new Set());

export const notePracticeDeleted = (itemId: number): void =>
  deletedPractice.set((ids) => new Set([...ids, itemId]));
