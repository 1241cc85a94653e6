import { useRouter } from 'expo-router';
import { useMemo } from 'react';
import { type HubScreen, showHub } from '@/lib/library/hub';
import { backPill } from '@/lib/panels/chatRoute';

/** The ways out of the chat. */
export function useChatExits(fromRecordingId: number | null) {
  const router = useRouter();
  return useMemo(() => {
    function leaveTo(screen: HubScreen): void {
      showHub(screen);
      router.dismissTo('/library');
    }
    return {
      leaveTo,
      /** To where the student came from: the library, or the lesson's study page. */
      goBack(): void {
        const { destination } = backPill(fromRecordingId);
        if (fromRecordingId !== null && router.canGoBack()) router.back();
        else router.dismissTo(destination);
      },
      openSettings: () => router.push('/settings'),
    };
  }, [router, fromRecordingId]);
}
