import { startTransition, useEffect, useState, useSyncExternalStore } from 'react';
import type { Readable } from '@/lib/controls/store';

/** The store's value; the component draws again when it changes. */
export const useStore = <Value>(store: Readable<Value>): Value =>
  useSyncExternalStore(store.subscribe, store.get, store.get);

/** The same for what may follow a moment later, so that the press that changes it isn't held up. */
export function useStoreLater<Value>(store: Readable<Value>): Value {
  const [value, setValue] = useState(store.get);
  useEffect(() => {
    const follow = () => startTransition(() => setValue(store.get));
    follow();
    return store.subscribe(follow);
  }, [store]);
  return value;
}
