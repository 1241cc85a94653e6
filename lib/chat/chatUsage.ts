import { noteAccount } from '@/lib/account/activeAccount';
import { getMyPlan } from '@/lib/backend/account';
import { createStore, type Store } from '@/lib/controls/store';
import { planMemo } from '@/lib/usage/planMemo';
import type { PlanUsage } from '@/lib/usage/planUsage';
import { tipMemory } from './greeting/chatTips';

/** The account's usage as the chat last heard it; null until then. */
export interface ChatUsage {
  plan: Pick<Store<PlanUsage | null>, 'get' | 'subscribe'>;
  /** Reads it again. What can't be read leaves the old figures. */
  read(): Promise<void>;
}

export function createChatUsage(): ChatUsage {
  const plan = createStore<PlanUsage | null>(null);
  return {
    plan: { get: plan.get, subscribe: plan.subscribe },
    async read() {
      const sameAccount = noteAccount();
      try {
        const usage = await getMyPlan();
        if (!sameAccount()) return;
        planMemo.note(usage, sameAccount);
        tipMemory.notePlan(usage.limits ?? null);
        plan.set(usage);
      } catch {
        // The backend refuses by itself what the budget doesn't cover.
      }
    },
  };
}
