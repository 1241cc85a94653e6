import { useEffect, useMemo, useReducer } from 'react';
import { useStore } from '@/components/controls/useStore';
import { tryNow, whenItsTurnComes } from '@/lib/answer/formulas/formulaTurns';
import { typesetterLoaded } from '@/lib/answer/formulas/typesetTex';

/**
 * What some work with formulas gives; none while it waits for the typesetter or for its turn. The work is a function that
 * changes only with what it works on.
 */
export function useFormulaWork<Result>(work: () => Result): { result: Result } | undefined {
  const loaded = useStore(typesetterLoaded);
  const [turn, nextTurn] = useReducer((count: number) => count + 1, 0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is typeset by now decides as well
  const finished = useMemo(() => tryNow(work), [work, loaded, turn]);
  const waits = loaded && !finished;
  useEffect(() => (waits ? whenItsTurnComes(work, nextTurn) : undefined), [waits, work]);
  return finished;
}
