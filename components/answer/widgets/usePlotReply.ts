import { useCallback, useSyncExternalStore } from 'react';
import {
  manyPlotReplies,
  type PlotFetchState,
  type PlotReplies,
  plotReplies,
  sceneReplies,
} from '@/lib/answer/figures/plotReplies';

function useReply<Reply>(replies: PlotReplies<Reply>, text: string): PlotFetchState<Reply> {
  const subscribe = useCallback((listener: () => void) => replies.subscribe(text, listener), [replies, text]);
  const get = () => replies.get(text);
  return useSyncExternalStore(subscribe, get, get);
}

/** The curve of one expression. */
export const usePlot = (expression: string) => useReply(plotReplies, expression);

/** The curves of several expressions, in one window. */
export const usePlots = (expressions: readonly string[]) =>
  useReply(manyPlotReplies, expressions.map((expression) => expression.trim()).join('\n'));

/** What a scene's text describes. */
export const useScene = (body: string) => useReply(sceneReplies, body);
