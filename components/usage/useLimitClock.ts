import { useEffect, useState } from 'react';

const TICK_MS = 15_000;

/** The time for "back in 5m", in milliseconds since the epoch. */
export function useLimitClock(): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const ticking = setInterval(() => setNow(Date.now()), TICK_MS);
    return () => clearInterval(ticking);
  }, []);
  return now;
}
