import { useMemo } from 'react';
import { statusBarBottom, type TopLine, topLine } from '@/lib/layout/topLine';
import { useWindowInsets } from './WindowInsets';

/** Where the floating cards begin under the status bar. */
export function useTopLine(): TopLine {
  const { system, windowed, statusBar } = useWindowInsets();
  return useMemo(
    () => topLine(statusBarBottom(system.top, statusBar), windowed),
    [system.top, statusBar, windowed],
  );
}
