import { useMemo } from 'react';
import { mergeLocalUploads } from '@/lib/documents/upload/localUploads';
import { practiceRows } from '@/lib/notebook/practiceInChats';
import { practiceList } from '@/lib/notebook/practiceList';
import { practiceSourceCount } from '@/lib/notebook/practiceTiles';
import { materialsSlotState } from '@/lib/notebook/tabs';
import type { NotebookState } from '@/lib/notebook/topicNotebook';
import { materialRows } from '@/lib/recording/capture/recordingInChat';
import type { NotebookLists } from './NotebookContext';

/** What the tabs show. A list that isn't known yet is empty, and isn't counted. */
export function useNotebookLists(state: NotebookState): NotebookLists {
  const { threads, resources, lessons, cardSets, madeItems, audioSummaries, localUploads } = state;
  const [uploads, materials] = useMemo(() => {
    const [local, rows] = mergeLocalUploads(resources ?? [], localUploads);
    return [local, materialRows(rows, lessons ?? [])];
  }, [resources, lessons, localUploads]);
  // The answers are searched for their blocks once, not with every drawing.
  const found = useMemo(() => practiceRows(cardSets ?? []), [cardSets]);
  const practice = practiceList(found, audioSummaries ?? [], madeItems ?? []);
  const { loading, error } = state.readings.materials;
  // The lessons stand between the other materials, so the list waits for them.
  const materialsKnown = resources !== null && (lessons !== null || !loading);
  const practiceKnown = cardSets !== null && audioSummaries !== null && madeItems !== null;
  return {
    threads: threads ?? [],
    materials,
    uploads,
    materialsSlot: materialsSlotState(loading, error, materialsKnown),
    practice,
    counts: {
      chats: threads?.length ?? null,
      materials: resources && lessons ? materials.length + uploads.length : null,
      practice: practiceKnown ? practice.length : null,
    },
    // Until the materials are known, nothing is said to be missing.
    sourceCount: resources ? practiceSourceCount(materials.length, threads ?? []) : 1,
  };
}
