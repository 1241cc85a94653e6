import { type CatalogueKey, t } from '@/i18n';
import type { AnswerMode } from '../thread/answerModes';

export const MODE_SWITCH_SLIDE_MS = 200;
/** How long a toast over the composer stays. */
export const MODE_TOAST_MS = 2600;

const WORDS: Readonly<Record<AnswerMode, { label: CatalogueKey; hint: CatalogueKey; toast: CatalogueKey }>> =
  {
    fast: { label: 'composer.mode.fast', hint: 'composer.mode.fast_hint', toast: 'composer.mode.fast_toast' },
    expert: {
      label: 'composer.mode.expert',
      hint: 'composer.mode.expert_hint',
      toast: 'composer.mode.expert_toast',
    },
  };

export const modeLabel = (mode: AnswerMode): string => t(WORDS[mode].label);
export const modeDescription = (mode: AnswerMode): string => t(WORDS[mode].hint);

export type ModePress = { kind: 'none' } | { kind: 'select'; mode: AnswerMode; toast: string };

export const modeSwitchPress = (pressed: AnswerMode, current: AnswerMode): ModePress =>
  pressed === current ? { kind: 'none' } : { kind: 'select', mode: pressed, toast: t(WORDS[pressed].toast) };
