import type { ComponentType } from 'react';
import type { AnswerWidgetProps, WidgetBlock } from './widgetProps';
import { ChartSegment } from './widgets/ChartSegment';
import { AskablePlot } from './widgets/PlotSegment';

export type { AnswerWidgetProps } from './widgetProps';

type Widgets = { readonly [Kind in WidgetBlock['kind']]?: ComponentType<AnswerWidgetProps<Kind>> };

/** What draws the blocks of an answer, by their kind. A block without its widget isn't drawn. */
export const ANSWER_WIDGETS: Widgets = {
  chart: ChartSegment,
  plot: AskablePlot,
};
