import { usePathname, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';
import { onSignupIncomplete } from '@/lib/backend/errors';
import { enterLaunchRoute } from '@/lib/start/launch';

const FINISH = '/finish-signup';

/** Whatever request learns that the account's sign-up is unfinished, the student is led to finishing it. */
export function SignupGate() {
  const router = useRouter();
  const pathname = usePathname();
  const seen = useRef(pathname);
  useEffect(() => {
    seen.current = pathname;
  }, [pathname]);
  useEffect(
    () =>
      onSignupIncomplete(() => {
        if (seen.current === FINISH) return;
        // Set before the route has changed, because refusals come in bursts.
        seen.current = FINISH;
        enterLaunchRoute(router, FINISH);
      }),
    [router],
  );
  return null;
}
