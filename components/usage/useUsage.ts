import { useEffect, useState } from 'react';
import { getMyPlan } from '@/lib/backend/account';
import { planMemo } from '@/lib/usage/planMemo';
import type { PlanUsage } from '@/lib/usage/planUsage';

/** Asks once for what has been used; what another screen learned earlier stands until the reply is there. */
export function useUsage(): { usage: PlanUsage | null; failed: boolean } {
  const [usage, setUsage] = useState(planMemo.get);
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    let shown = true;
    getMyPlan().then(
      (reply) => shown && setUsage(reply),
      () => shown && setFailed(true),
    );
    return () => {
      shown = false;
    };
  }, []);
  return { usage, failed };
}
