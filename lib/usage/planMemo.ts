import { onAccountChange } from '@/lib/account/activeAccount';
import { presentDay } from '@/lib/controls/presentDay';
import type { PlanUsage } from './planUsage';

let last: { usage: PlanUsage; day: Date } | null = null;

/** The last usage reply of the day, so that figures can be drawn before the next one is there. */
export const planMemo = {
  get: (): PlanUsage | null => (last?.day === presentDay.get() ? last.usage : null),
  /**
   * Keeps a reply unless the account has changed since it was asked for. `sameAccount` is what `noteAccount()` gave
   * before the request.
   */
  note(usage: PlanUsage, sameAccount: () => boolean): void {
    if (sameAccount()) last = { usage, day: presentDay.get() };
  },
  reset(): void {
    last = null;
  },
};

onAccountChange(planMemo.reset);
