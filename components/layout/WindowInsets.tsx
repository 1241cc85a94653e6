import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';
import { type EdgeInsets, SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isWindowed, topInsetClearOfControls } from '@/lib/layout/topLine';

export interface WindowInsetsInfo {
  /** The insets as the platform reports them. */
  system: EdgeInsets;
  /** Whether the app runs in a free-form window that has controls of its own. */
  windowed: boolean;
  /** The status bar's height, or null while nobody has measured it. */
  statusBar: number | null;
}

/** Phones and tablets show no window controls over the app. */
const FREE_FORM_WINDOWS = false;

const WindowInsetsContext = createContext<WindowInsetsInfo>({
  system: { top: 0, right: 0, bottom: 0, left: 0 },
  windowed: false,
  statusBar: null,
});

/** Tells the screens about the window, and keeps their ordinary safe area clear of the window's own controls. */
export function WindowInsetsProvider({ children }: { children: ReactNode }) {
  const system = useSafeAreaInsets();
  const windowed = isWindowed(FREE_FORM_WINDOWS, useWindowDimensions(), Dimensions.get('screen'));
  const info = useMemo(() => ({ system, windowed, statusBar: null }), [system, windowed]);
  const insets = useMemo(
    () => ({ ...system, top: topInsetClearOfControls(system.top, windowed) }),
    [system, windowed],
  );
  return (
    <WindowInsetsContext.Provider value={info}>
      <SafeAreaInsetsContext.Provider value={insets}>{children}</SafeAreaInsetsContext.Provider>
    </WindowInsetsContext.Provider>
  );
}

export const useWindowInsets = (): WindowInsetsInfo => useContext(WindowInsetsContext);
