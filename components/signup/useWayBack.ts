import { useRouter } from 'expo-router';

/** Leads back to the screen below. In a browser a page can be opened by its address, with nothing below it. */
export function useWayBack(): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace('/'));
}
