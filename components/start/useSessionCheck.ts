import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { getAuthState } from '@/lib/backend/tokens';
import { enterLaunchRoute } from '@/lib/start/launch';

/**
 * For screens of a signed-in student. A browser's address or Forward button opens them also when nobody is signed in,
 * who is then led to the first screen.
 */
export function useSessionCheck(): void {
  const router = useRouter();
  useEffect(() => {
    let mounted = true;
    getAuthState().then(
      (state) => {
        if (mounted && state === 'none') enterLaunchRoute(router, '/');
      },
      () => {}, // a session that can't be read may well be there
    );
    return () => {
      mounted = false;
    };
  }, [router]);
}
