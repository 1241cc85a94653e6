import { useEffect, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { getMyPlan } from '@/lib/backend/account';
import { presentDay } from '@/lib/controls/presentDay';
import type { PlanUsage } from '@/lib/usage/planUsage';

interface Usage {
  /** Null until the day's reply is there. */
  usage: PlanUsage | null;
  failed: boolean;
}

/** Asks once a day for what has been used. */
export function useUsage(): Usage {
  const today = useStore(presentDay);
  const unknown = { day: today, usage: null, failed: false };
  const [known, setKnown] = useState<Usage & { day: Date }>(unknown);
  useEffect(() => {
    let wanted = true;
    getMyPlan().then(
      (usage) => wanted && setKnown({ day: today, usage, failed: false }),
      () => wanted && setKnown({ day: today, usage: null, failed: true }),
    );
    return () => {
      wanted = false;
    };
  }, [today]);
  return known.day === today ? known : unknown;
}
