import { useEffect } from 'react';
import { shareInboxFolder } from '@/platform/shareInbox';

/** Looks for what other apps have shared, on phones where they can. */
export function ShareInboxWatcher() {
  useEffect(() => {
    if (shareInboxFolder() === null) return;
    let gone = false;
    let stop = () => {};
    import('@/lib/documents/share/shareWatch').then(
      ({ watchShareInbox }) => {
        if (!gone) stop = watchShareInbox();
      },
      () => {}, // a phone has the code with the app
    );
    return () => {
      gone = true;
      stop();
    };
  }, []);
  return null;
}
