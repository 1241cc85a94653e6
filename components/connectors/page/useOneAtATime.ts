import { useRef, useState } from 'react';

/** Whether the operation runs, and what starts it unless it does. */
export function useOneAtATime(operation: () => Promise<void>): [running: boolean, start: () => void] {
  const [running, setRunning] = useState(false);
  const runs = useRef(false);
  async function start() {
    if (runs.current) return;
    runs.current = true;
    setRunning(true);
    try {
      await operation();
    } finally {
      runs.current = false;
      setRunning(false);
    }
  }
  return [running, () => void start()];
}
