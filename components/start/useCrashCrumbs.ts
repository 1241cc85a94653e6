import { useCallback, useEffect } from 'react';
import { crumb, crumbsEnabled } from '@/lib/start/crumbs';
import { appState } from '@/platform/appState';

/** Drops crumbs for a screen: its coming and going, and what the phone does meanwhile. Returns the screen's own dropper. */
export function useCrashCrumbs(screen: string): (action: string, detail?: string) => void {
  useEffect(() => {
    if (!crumbsEnabled()) return;
    crumb(screen, 'mount');
    const stopWatching = appState.onChange((state) => crumb(screen, 'app-state', state));
    const stopListening = appState.onMemoryWarning(() => crumb(screen, 'MEMORY-WARNING'));
    return () => {
      stopWatching();
      stopListening();
      crumb(screen, 'unmount');
    };
  }, [screen]);
  return useCallback((action, detail) => crumb(screen, action, detail), [screen]);
}
