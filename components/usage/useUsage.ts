import { useEffect, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { getMyPlan } from '@/lib/backend/account';
import { presentDay } from '@/lib/controls/presentDay';
import { planMemo } from '@/lib/usage/planMemo';
import type { PlanUsage } from '@/lib/usage/planUsage';

interface Usage {
  /** Null until it is known. */
  usage: PlanUsage | null;
  failed: boolean;
}

/** Asks once a day for what has been used; what another screen learned earlier stands until the reply is there. */
export function useUsage(): Usage {
  const today = useStore(presentDay);
  const remembered = (failed: boolean) => ({ day: today, usage: planMemo.get(), failed });
  const [known, setKnown] = useState(() => remembered(false));
  useEffect(() => {
    let wanted = true;
    getMyPlan().then(
      (usage) => wanted && setKnown({ day: today, usage, failed: false }),
      () => wanted && setKnown({ day: today, usage: planMemo.get(), failed: true }),
    );
    return () => {
      wanted = false;
    };
  }, [today]);
  return known.day === today ? known : remembered(false);
}
