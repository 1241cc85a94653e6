import type { CatalogueKey } from '@/i18n';
import type { ThemePalette } from '@/lib/theme/palettes';
import type { Scheme, ThemeMode } from '@/lib/theme/scheme';

/** The colours of the settings screen, by what they are for. */
export function settingsColours(palette: ThemePalette, scheme: Scheme) {
  const light = scheme === 'light';
  return {
    card: light ? '#FFFFFF' : palette.GLASS_FILL,
    cardBorder: light ? 'transparent' : palette.GLASS_BORDER,
    text: palette.TEXT_PRIMARY_ALT,
    sub: palette.MODAL_SUBTEXT,
    link: palette.ACCENT_INK,
    version: light ? '#5E5E62' : palette.MODAL_SUBTEXT,
    chevron: palette.CHEVRON_SOFT,
    divider: palette.ROW_DIVIDER,
    danger: palette.DELETE_RED,
    /** the frame of the chosen theme, and its name */
    picked: palette.ACCENT_INK,
    pickedLabel: light ? palette.ACCENT_INK : palette.TEXT_PRIMARY_ALT,
    unpicked: light ? 'rgba(28,26,41,0.08)' : 'rgba(255,255,255,0.08)',
  };
}

export const SETTINGS_TILES = ['subjects', 'trash', 'feedback'] as const;
export type SettingsTile = (typeof SETTINGS_TILES)[number];

/** Two tiles share a row; the last one of an odd number has a row to itself. */
export const tileIsWide = (index: number, count: number): boolean => count % 2 === 1 && index === count - 1;

export const THEME_NAMES: Readonly<Record<ThemeMode, CatalogueKey>> = {
  light: 'settings.theme_light',
  dark: 'settings.theme_dark',
  system: 'settings.theme_system',
};

/** The miniature pages that stand for the themes look the same in every theme. */
export const THUMB = {
  light: '#F7F5FC',
  dark: '#221D33',
  bar: 'rgba(140,130,175,0.55)',
  block: 'rgba(140,130,175,0.3)',
} as const;
