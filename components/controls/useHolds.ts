import { useCallback, useState } from 'react';

/**
 * For what several screens can ask for at the same time: whether any of them does, and how to ask. Each one's wish
 * lasts until it calls the function that `hold` returned.
 */
export function useHolds(): [held: boolean, hold: () => () => void] {
  const [holds, setHolds] = useState(0);
  const hold = useCallback(() => {
    let holding = true;
    setHolds((count) => count + 1);
    return () => {
      if (holding) setHolds((count) => count - 1);
      holding = false;
    };
  }, []);
  return [holds > 0, hold];
}
