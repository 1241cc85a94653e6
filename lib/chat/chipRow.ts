import type { ComposerChipKey } from './composerChoices';

/** Which groups of chips stand over the composer. */
export interface ChipRowPlan {
  /** What a student may begin a chat with. */
  newChat: boolean;
  connectors: boolean;
}

interface ChipRowPlace {
  /** The thread holds an answer. */
  firstSent: boolean;
  /** The thread can only be read. */
  gone: boolean;
}

export const chipRowPlan = ({ firstSent, gone }: ChipRowPlace): ChipRowPlan => ({
  newChat: !firstSent,
  connectors: firstSent && !gone,
});

export const widgetChipShown = ({ newChat, connectors }: ChipRowPlan, key: ComposerChipKey): boolean =>
  newChat || (connectors && key === 'connectors');
