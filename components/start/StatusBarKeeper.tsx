import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { useTheme } from '@/components/theme/ThemeProvider';
import { statusBarSync } from '@/lib/start/statusBarSync';
import { statusBarStyleFor } from '@/lib/theme/scheme';
import { appState } from '@/platform/appState';
import { onKeyboard } from '@/platform/keyboard';
import { setStatusBarStyle } from '@/platform/statusBar';

/** Keeps the status bar's icons readable through all that the system changes by itself. */
export function StatusBarKeeper() {
  const { resolved } = useTheme();
  const pathname = usePathname();

  useEffect(() => {
    const keyboard = () => statusBarSync.reassert('keyboard');
    const stops = [
      statusBarSync.install((style) => setStatusBarStyle(style)),
      appState.onChange((state) => state === 'active' && statusBarSync.reassert('app-active')),
      onKeyboard({ shown: keyboard, hidden: keyboard }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, []);

  useEffect(() => statusBarSync.setTheme(statusBarStyleFor(resolved)), [resolved]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of screen is a reason to look again
  useEffect(() => statusBarSync.reassert('focus'), [pathname]);

  return null;
}
