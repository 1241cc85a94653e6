import { useSyncExternalStore } from 'react';
import type { Store } from '@/lib/controls/store';

/** The store's value; the component draws again when it changes. */
export const useStore = <Value>(store: Pick<Store<Value>, 'get' | 'subscribe'>): Value =>
  useSyncExternalStore(store.subscribe, store.get, store.get);
