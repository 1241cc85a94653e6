import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { type AuthPalette, authTheme } from '@/lib/signup/authColours';
import type { Scheme } from '@/lib/theme/scheme';

/** Builds a sheet from the account screens' own palette, once for each scheme. */
export const createAuthStyles = <Sheet>(build: (palette: AuthPalette, scheme: Scheme) => Sheet) =>
  createThemedStyles((palette, scheme) => build(authTheme(palette, scheme), scheme));

/** The account screens' palette in the scheme in force. */
export const useAuthTheme = createAuthStyles((palette) => palette);
