import { type CatalogueKey, t } from '@/i18n';
import { type Random, randomIndex } from './chance';
import type { TipId } from './chatTips';

export type GreetingSlot = 'morning' | 'afternoon' | 'evening' | 'night';

export interface Greeting {
  slot: GreetingSlot;
  /** Which of the slot's greetings. */
  index: 0 | 1 | 2;
}

const GREETINGS: Readonly<Record<GreetingSlot, readonly [CatalogueKey, CatalogueKey, CatalogueKey]>> = {
  morning: ['chat.greeting.morning_1', 'chat.greeting.morning_2', 'chat.greeting.morning_3'],
  afternoon: ['chat.greeting.afternoon_1', 'chat.greeting.afternoon_2', 'chat.greeting.afternoon_3'],
  evening: ['chat.greeting.evening_1', 'chat.greeting.evening_2', 'chat.greeting.evening_3'],
  night: ['chat.greeting.night_1', 'chat.greeting.night_2', 'chat.greeting.night_3'],
};

export const GREETINGS_PER_SLOT = 3;

/** The line under a greeting that has no tip. */
export const GREETING_SUBTITLE: CatalogueKey = 'chat.greeting.subtitle';
/** Says that the tutor is an AI, wherever a conversation begins. */
export const AI_NOTICE: CatalogueKey = 'ai.notice';

export function greetingSlot(hour: number): GreetingSlot {
  if (hour >= 5 && hour < 12) return 'morning';
  if (hour >= 12 && hour < 18) return 'afternoon';
  if (hour >= 18 && hour < 22) return 'evening';
  return 'night';
}

export const pickGreeting = (now: Date, random: Random = Math.random): Greeting => ({
  slot: greetingSlot(now.getHours()),
  index: randomIndex(GREETINGS_PER_SLOT, random) as Greeting['index'],
});

export const greetingTitle = ({ slot, index }: Greeting): string => t(GREETINGS[slot][index]);

/** A chat is greeted while it is empty, and not while it only looks empty. */
export const greetingShown = (thread: { messages: number; liveTurns: number; loading: boolean }): boolean =>
  thread.messages === 0 && thread.liveTurns === 0 && !thread.loading;

/** Remembers how one chat was greeted, so that leaving an empty chat and coming back changes nothing. */
export interface GreetingMemory {
  /** The chat's greeting: the same one for as long as the part of the day lasts. */
  greeting(key: string, now: Date, random?: Random): Greeting;
  /** The chat's tip, drawn once. Drawing none counts. */
  tip(key: string, pick: () => TipId | null): TipId | null;
  /** Forgets one chat, or whatever is remembered. */
  forget(key?: string): void;
}

export function makeGreetingMemory(): GreetingMemory {
  /** `tip` is undefined until it has been drawn. */
  let last: { key: string; greeting: Greeting; tip?: TipId | null } | null = null;
  return {
    greeting(key, now, random) {
      if (last?.key === key && last.greeting.slot === greetingSlot(now.getHours())) return last.greeting;
      const greeting = pickGreeting(now, random);
      last = { key, greeting };
      return greeting;
    },
    tip(key, pick) {
      if (last?.key === key && last.tip !== undefined) return last.tip;
      const tip = pick();
      if (last?.key === key) last.tip = tip;
      return tip;
    },
    forget(key) {
      if (key === undefined || last?.key === key) last = null;
    },
  };
}

export const greetingMemory = makeGreetingMemory();
