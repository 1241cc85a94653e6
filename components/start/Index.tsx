import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { PRELOAD_CAP_MS, preloadLogos } from '@/components/controls/logos';
import { decideLaunchRoute, enterLaunchRoute } from '@/lib/start/launch';
import { splash } from '@/platform/splash';
import { atMost } from './atMost';

splash.keep();

/** Shows nothing: decides the first screen under the splash screen, which goes when that screen stands. */
export function Index() {
  const router = useRouter();
  useEffect(() => {
    const logos = atMost(preloadLogos(), PRELOAD_CAP_MS);
    // A phone whose storage fails can still sign in.
    const decision = decideLaunchRoute().then(
      (route) => route.path,
      () => '/welcome',
    );
    void Promise.all([decision, logos]).then(([path]) => enterLaunchRoute(router, path));
  }, [router]);
  return null;
}
