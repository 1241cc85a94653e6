import { useEffect, useState } from 'react';
import { getMe, getMyPlan } from '@/lib/backend/account';
import type { PlanUsage } from '@/lib/usage/planUsage';

export interface AccountFigures {
  /** Null until it is known. */
  email: string | null;
  emailFailed: boolean;
  /** Null until it is known, and when it can't be. */
  usage: PlanUsage | null;
}

/** Asks once for whose account this is and how much of its budget is used. */
export function useAccountFigures(): AccountFigures {
  const [figures, setFigures] = useState<AccountFigures>({ email: null, emailFailed: false, usage: null });
  useEffect(() => {
    let shown = true;
    const learn = (news: Partial<AccountFigures>) => shown && setFigures((known) => ({ ...known, ...news }));
    getMe().then(
      ({ email }) => learn({ email }),
      () => learn({ emailFailed: true }),
    );
    getMyPlan().then(
      (usage) => learn({ usage }),
      // The card shows a dash, and the usage screen says what happened.
      () => {},
    );
    return () => {
      shown = false;
    };
  }, []);
  return figures;
}
