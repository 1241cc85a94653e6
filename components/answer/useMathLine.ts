import { useCallback } from 'react';
import { lineHeightForInlineMaths, typesetInlineMaths } from '@/lib/answer/prose/inlineMath';
import { useFormulaWork } from './useFormulaWork';

/** The line height of a whole text, which its tallest formula may raise. Its own until the formulas are typeset. */
export function useMathLine(formulas: readonly string[], fontSize: number, lineHeight: number): number {
  const work = useCallback(() => {
    typesetInlineMaths(formulas);
    return lineHeightForInlineMaths(formulas, { fontSize, lineHeight });
  }, [formulas, fontSize, lineHeight]);
  return useFormulaWork(work)?.result ?? lineHeight;
}
