import { useEffect, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { pendingShares, subscribeShares } from '@/lib/documents/share/pendingShares';
import { crumb } from '@/lib/start/crumbs';
import { appState } from '@/platform/appState';

type Layer = typeof import('./ShareLayer').ShareLayer;

const pending = { get: pendingShares, subscribe: subscribeShares };
const NONE: ReadonlySet<string> = new Set();

/** Rises over any screen when another app has shared something, one share after the other. */
export function ShareSheet() {
  const shares = useStore(pending);
  /** Closed for now. They come back when the student comes back to the app. */
  const [setAside, setSetAside] = useState(NONE);
  const [Layer, setLayer] = useState<Layer | null>(null);
  useEffect(() => appState.onChange((state) => state === 'active' && setSetAside(NONE)), []);
  const share = shares.find(({ id }) => !setAside.has(id)) ?? null;
  const wanted = share !== null && Layer === null;
  useEffect(() => {
    if (!wanted) return;
    import('./ShareLayer').then(
      ({ ShareLayer }) => setLayer(() => ShareLayer),
      () => {}, // the share waits in its inbox
    );
  }, [wanted]);

  function close(): void {
    if (!share) return;
    crumb('share', 'closed', share.id);
    setSetAside((ids) => new Set([...ids, share.id]));
  }
  return Layer && <Layer share={share} onClose={close} />;
}
