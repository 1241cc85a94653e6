import { t } from '@/i18n';
import { useAskQuolo } from '../AskQuolo';

/** What a screen reader adds to a graph's formulas where the graph can be held: the drawing itself is silent. */
export const useGraphHint = (): string | undefined =>
  useAskQuolo() === undefined ? undefined : t('chat.ask_graph');
