import { useEffect, useRef } from 'react';
import { onBackButton } from '@/platform/backButton';

/** While active, the system's Back button (Escape in a browser) does this and nothing else. */
export function useBackButton(active: boolean, onBack: () => void): void {
  const newest = useRef(onBack);
  useEffect(() => {
    newest.current = onBack;
  });
  useEffect(() => {
    if (!active) return;
    return onBackButton(() => {
      newest.current();
      return true;
    });
  }, [active]);
}
