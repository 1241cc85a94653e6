import { useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { isWide } from '@/lib/layout/layoutClass';
import { type HubScreen, hubScreen, hubState, subscribeHub } from '@/lib/library/hub';

/** What fills the area beside the sidebar; on phones always the library. */
export function useHubScreen(): HubScreen {
  const wide = isWide(useWindowDimensions().width);
  return hubScreen(wide, useSyncExternalStore(subscribeHub, hubState, hubState));
}
