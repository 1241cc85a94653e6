import { onAccountChange } from '@/lib/account/activeAccount';
import type { PlanUsage } from './planUsage';

let last: PlanUsage | null = null;

/** The usage reply that came last, so that figures can be drawn before the next one is there. */
export const planMemo = {
  get: (): PlanUsage | null => last,
  /**
   * Keeps a reply unless the account has changed since it was asked for. `sameAccount` is what `noteAccount()` gave
   * before the request.
   */
  note(usage: PlanUsage, sameAccount: () => boolean): void {
    if (sameAccount()) last = usage;
  },
  reset(): void {
    last = null;
  },
};

onAccountChange(planMemo.reset);
