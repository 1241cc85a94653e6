import type { ThemePalette } from './palettes';

/** What the student chose in the settings; "system" follows the phone. */
export type ThemeMode = 'light' | 'dark' | 'system';
export type Scheme = 'light' | 'dark';

export const THEME_MODES: readonly ThemeMode[] = ['light', 'dark', 'system'];

/** A stored text as a mode. Anything unknown follows the phone. */
export function themeModeFrom(stored: string | null | undefined): ThemeMode {
  return THEME_MODES.find((mode) => mode === stored) ?? 'system';
}

/**
 * The scheme to draw in. `held` is true while a screen that belongs to no account is open: it
 * follows the phone, whatever the account's own mode says.
 */
export function resolveScheme(mode: ThemeMode, phoneScheme: string | null | undefined, held = false): Scheme {
  if (held || mode === 'system') return phoneScheme === 'dark' ? 'dark' : 'light';
  return mode;
}

/** What the platform's own views (keyboards, pickers) are told, so that they match the app. */
export function nativeAppearanceFor(mode: ThemeMode, held = false): Scheme | 'unspecified' {
  return held || mode === 'system' ? 'unspecified' : mode;
}

export function statusBarStyleFor(scheme: Scheme): 'light-content' | 'dark-content' {
  return scheme === 'dark' ? 'light-content' : 'dark-content';
}

/** The colours that the stack of screens draws with. */
export function navigationColors(palette: ThemePalette) {
  return {
    primary: palette.ACCENT,
    background: palette.BG_BASE,
    card: palette.BG_BASE,
    text: palette.TEXT_PRIMARY,
    border: palette.GLASS_BORDER,
    notification: palette.ACCENT,
  };
}
