import { composerChipRowShown } from './composerBar';
import type { ComposerChipKey } from './composerChoices';

/** Which groups of chips stand over the composer. */
export interface ChipRowPlan {
  /** What a student may begin a chat with. */
  newChat: boolean;
  connectors: boolean;
  summary: boolean;
  /** Map, flashcards, quiz and listening. */
  study: boolean;
}

interface ChipRowPlace {
  /** The thread holds an answer. */
  firstSent: boolean;
  /** The chat belongs to a topic or a subject. */
  hasHome: boolean;
  /** The thread can only be read. */
  gone: boolean;
}

export function chipRowPlan({ firstSent, hasHome, gone }: ChipRowPlace): ChipRowPlan {
  const study = hasHome && !gone;
  return { newChat: composerChipRowShown(firstSent), connectors: firstSent && !gone, summary: study, study };
}

/** Two rows with the same key hold the same chips. */
export const chipRowKey = ({ newChat, connectors, summary, study }: ChipRowPlan): string =>
  [newChat && 'new', connectors && 'connectors', summary && 'summary', study && 'study']
    .map((group) => group || '-')
    .join('|');

export const widgetChipShown = ({ newChat, connectors }: ChipRowPlan, key: ComposerChipKey): boolean =>
  newChat || (connectors && key === 'connectors');
