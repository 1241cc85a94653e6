import { useCallback } from 'react';
import { useLetters } from '@/components/layout/useLetters';
import { lineHeightForInlineMaths, typesetInlineMaths } from '@/lib/answer/prose/inlineMath';
import { useFormulaWork } from './useFormulaWork';

/** The line height of a whole text, which its tallest formula may raise. Its own until the formulas are typeset. */
export function useMathLine(formulas: readonly string[], fontSize: number, lineHeight: number): number {
  const letters = useLetters();
  const work = useCallback(() => {
    typesetInlineMaths(formulas);
    const own = letters.drawn(lineHeight);
    const needed = lineHeightForInlineMaths(formulas, {
      fontSize: letters.drawn(fontSize),
      lineHeight: own,
    });
    return needed > own ? letters.sizeFor(needed) : lineHeight;
  }, [formulas, fontSize, lineHeight, letters]);
  return useFormulaWork(work)?.result ?? lineHeight;
}
