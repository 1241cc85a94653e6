import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useStore } from '@/components/controls/useStore';
import { createStore } from '@/lib/controls/store';

// A phone's screen reader stays within a window of its own, which `Modal` makes, and heeds no `aria-modal`. Menus and
// sheets that lie in their screen's own window hide what is behind them by hand.

const layersOpen = createStore(0);

/** For the layer itself, while it is open and its screen in front. */
export function useReaderLayer(open: boolean): void {
  useFocusEffect(
    useCallback(() => {
      if (!open) return;
      layersOpen.set((count) => count + 1);
      return () => layersOpen.set((count) => count - 1);
    }, [open]),
  );
}

/** For the parts of a screen that such a layer can lie over: whether a screen reader reaches them. */
export const useReaderReach = (shown = true) =>
  useStore(layersOpen) === 0 && shown ? 'auto' : 'no-hide-descendants';
