import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { type EdgeInsets, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowInsets } from '@/components/layout/WindowInsets';
import { isWide } from '@/lib/layout/layoutClass';
import { type LibraryLayout, libraryLayout } from '@/lib/layout/libraryLayout';
import { SIDEBAR_WIDTH } from '@/lib/layout/sidebar';

export interface SidebarLayout {
  wide: boolean;
  /** Room to leave free at the left, for the sidebar. */
  pad: number;
  insets: EdgeInsets;
}

/** How the library and the pages beside its sidebar stand in the window. */
export function useSidebarLayout(): SidebarLayout {
  const wide = isWide(useWindowDimensions().width);
  const safe = useSafeAreaInsets();
  const { top } = useWindowInsets().system;
  return useMemo(
    () =>
      wide
        ? { wide, pad: safe.left + SIDEBAR_WIDTH, insets: { ...safe, top } }
        : { wide, pad: 0, insets: safe },
    [wide, safe, top],
  );
}

/** The sizes of the library's tiles, notes and search field in this window. */
export function useLibraryLayout(): LibraryLayout {
  const { width } = useWindowDimensions();
  const { insets } = useSidebarLayout();
  return useMemo(() => libraryLayout(width, insets), [width, insets]);
}
