import { DarkTheme, DefaultTheme, ThemeProvider as NavigationTheme } from 'expo-router';
import { type ReactNode, useMemo } from 'react';
import { useTheme } from '@/components/theme/ThemeProvider';
import { navigationColors } from '@/lib/theme/scheme';

/** Gives the stack the app's colours: without them a dark screen slides in over a light ground. */
export function ThemedNavigation({ children }: { children: ReactNode }) {
  const { resolved, theme } = useTheme();
  const navigation = useMemo(() => {
    const base = resolved === 'dark' ? DarkTheme : DefaultTheme;
    return { ...base, dark: resolved === 'dark', colors: { ...base.colors, ...navigationColors(theme) } };
  }, [resolved, theme]);
  return <NavigationTheme value={navigation}>{children}</NavigationTheme>;
}
