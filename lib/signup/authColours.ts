import type { ThemePalette } from '@/lib/theme/palettes';
import type { Scheme } from '@/lib/theme/scheme';

// The account screens have a night of their own: violet, where the rest of the app is nearly black.

export const AUTH_DARK = {
  BG_BASE: '#0C1019',
  TEXT_PRIMARY: '#F3F2FA',
  MODAL_SUBTEXT: '#A8A5C2',
  ACCENT: '#5A52FF',
  ACCENT_INK: '#8F88FF',
  GLASS_FILL: 'rgba(255,255,255,0.045)',
  GLASS_BORDER: 'rgba(255,255,255,0.08)',
  FIELD_BG: '#1C1A31',
  FIELD_BORDER: 'rgba(255,255,255,0.09)',
  GLASS_A62: '#1C1A31',
  GLASS_A85: 'rgba(255,255,255,0.09)',
  SHEET_PANEL_FILL: '#1C1A31',
  ROW_PRESSED: 'rgba(255,255,255,0.08)',
  MENU_BORDER: 'rgba(255,255,255,0.08)',
  SEARCH_PLACEHOLDER: '#8E8BA8',
  THUMB_BORDER: '#6F6B8C',
  GLASS_A40: 'rgba(255,255,255,0.18)',
  GLASS_A70: 'rgba(16,14,32,0.94)',
} satisfies Partial<ThemePalette>;

/** The ground at night, from top to bottom. */
export const AUTH_DARK_GRADIENT = ['#16132C', '#100E20', '#0C1019'] as const;

/** The logo's tile at night; its gradient runs from the top left to the bottom right. */
export const AUTH_DARK_TILE = {
  gradient: ['#24213F', '#17152B'],
  border: 'rgba(255,255,255,0.10)',
  shadow: '#5A52FF',
  shadowOpacity: 0.35,
} as const;

/** The app's palette with what only the account screens draw. */
export interface AuthPalette extends ThemePalette {
  /** faint notes: the age note, divider labels, hints */
  AUTH_FAINT: string;
  /** the typing caret of the welcome screen */
  AUTH_CARET: string;
  /** the glow behind the logo */
  AUTH_GLOW: string;
  GOOGLE_FILL: string;
  GOOGLE_EDGE: string;
  GOOGLE_INK: string;
  /** a primary button that can't be pressed at night, and its label */
  PRIMARY_OFF_FILL: string;
  PRIMARY_OFF_INK: string;
}

export function authTheme(palette: ThemePalette, scheme: Scheme): AuthPalette {
  if (scheme === 'dark') {
    return {
      ...palette,
      ...AUTH_DARK,
      AUTH_FAINT: '#8E8BA8',
      AUTH_CARET: '#8F88FF',
      AUTH_GLOW: '#6E64FF',
      GOOGLE_FILL: '#131314',
      GOOGLE_EDGE: '#8E918F',
      GOOGLE_INK: '#E3E3E3',
      PRIMARY_OFF_FILL: 'rgba(90,82,255,0.38)',
      PRIMARY_OFF_INK: 'rgba(255,255,255,0.62)',
    };
  }
  return {
    ...palette,
    AUTH_FAINT: palette.MODAL_SUBTEXT,
    AUTH_CARET: palette.ACCENT,
    AUTH_GLOW: palette.ACCENT,
    GOOGLE_FILL: '#FFFFFF',
    GOOGLE_EDGE: '#747775',
    GOOGLE_INK: '#1F1F1F',
    PRIMARY_OFF_FILL: palette.ACCENT,
    PRIMARY_OFF_INK: '#fff',
  };
}
