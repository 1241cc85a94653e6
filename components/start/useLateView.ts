import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { showAlert } from '@/lib/controls/dialogs';

interface Wish {
  /** The code may come now. */
  wanted: boolean;
  /** What the student waits for, if they do: another wish tries again after a failure. Ahead of time, nobody is told. */
  awaited: unknown;
  /** Puts away what can't be shown. */
  giveUp?: () => void;
}

/**
 * A view whose code is loaded when it is first needed; null until then. A page without a connection may not get it: the
 * student is told, and the next wish tries again.
 */
export function useLateView<View>(load: () => Promise<View>, { wanted, awaited, giveUp }: Wish): View | null {
  const [late, setLate] = useState<{ view: View } | null>(null);
  const newest = useRef({ load, giveUp });
  newest.current = { load, giveUp };
  const due = wanted && late === null;
  useEffect(() => {
    if (!due) return;
    let here = true;
    newest.current.load().then(
      (view) => here && setLate({ view }),
      () => {
        if (!here || !awaited) return;
        newest.current.giveUp?.();
        showAlert(t('api.unreachable'));
      },
    );
    return () => {
      here = false;
    };
  }, [due, awaited]);
  return late?.view ?? null;
}
