import { useFocusEffect, useRouter } from 'expo-router';
import { createContext, useCallback, useContext } from 'react';
import { useWindowDimensions } from 'react-native';
import { isWide } from '@/lib/layout/layoutClass';
import { type HubPage, pageHandoff, showHub } from '@/lib/library/hub';
import { backOrHome } from './backOrHome';

/** True around a page that the hub of a wide window shows. */
export const HubPageContext = createContext(false);

/**
 * For the schedule, recordings and timer screens. One that runs as a screen of its own moves into the library's hub as
 * soon as the window is wide.
 */
export function useHubPage(page: HubPage): {
  /** The library shows the page: it has no route of its own. */
  embedded: boolean;
  /** On wide windows the sidebar leads back. */
  showBack: boolean;
} {
  const router = useRouter();
  const embedded = useContext(HubPageContext);
  const wide = isWide(useWindowDimensions().width);
  const adopted = pageHandoff(wide, embedded, page).kind === 'adopt';
  useFocusEffect(
    useCallback(() => {
      if (!adopted) return;
      showHub(page);
      backOrHome(router);
    }, [adopted, page, router]),
  );
  return { embedded, showBack: !wide };
}
