import { usePathname, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { getActiveAccount, onAccountChange } from '@/lib/account/activeAccount';
import { createDiscoverGate } from '@/lib/discover/discoverGate';

/** Opens the discover stories once for each account. Draws nothing; mounted for the whole run. */
export function DiscoverGate() {
  const router = useRouter();
  const path = usePathname();
  const [gate] = useState(() => createDiscoverGate(() => router.push('/discover')));

  useEffect(() => {
    let changed = false;
    const stop = onAccountChange((account) => {
      changed = true;
      void gate.accountIs(account);
    });
    void getActiveAccount().then((account) => {
      if (!changed) void gate.accountIs(account);
    });
    return () => {
      changed = true;
      stop();
    };
  }, [gate]);

  useEffect(() => void gate.pathIs(path), [gate, path]);
  return null;
}
