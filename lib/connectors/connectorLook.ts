import type { EasyPalette } from '@/lib/settings/easyPalettes';

/** The colours of the connector screens, which have a look of their own. */
export interface ConnectorColours {
  /** upper end of the page's gradient, and the ground of the status bar */
  top: string;
  /** lower end of the gradient, footer, ring of the check badge */
  bottom: string;
  card: string;
  ink: string;
  /** secondary text */
  sub: string;
  /** section labels, footer lines, account names */
  label: string;
  /** counts, notes and plain action words */
  faint: string;
  /** text of status chips, unless they warn */
  chipInk: string;
  accent: string;
  /** filled buttons, switches that are on, step numbers */
  button: string;
  /** switches that are off */
  knobOff: string;
  /** hairlines between rows */
  line: string;
  /** dashed borders */
  dash: string;
  shadow: string;
  glow: string;
  glowOpacity: number;
  /** ground and glyph of the check mark on list tiles */
  green: string;
  greenInk: string;
  /** ground and glyph of the large check badge */
  check: string;
  checkInk: string;
  /** warnings */
  amberInk: string;
  accentSoft: string;
  /** ground of Quolo's own logo tile */
  quoloTile: string;
  danger: string;
}

const DAY: ConnectorColours = {
  top: '#ECE8FB',
  bottom: '#F6EEF5',
  card: '#FFFFFF',
  ink: '#15131F',
  sub: '#5E5A72',
  label: '#5E5A72',
  faint: '#6F6B84',
  chipInk: '#3A3650',
  accent: '#4C49D6',
  button: '#4C49D6',
  knobOff: '#D9D5E6',
  line: '#EEEBF5',
  dash: 'rgba(21,19,31,0.18)',
  shadow: 'rgba(40,30,90,0.12)',
  glow: '#5B52FE',
  glowOpacity: 0.14,
  green: '#DDF5E6',
  greenInk: '#17703F',
  check: '#22A55B',
  checkInk: '#FFFFFF',
  amberInk: '#8A5300',
  accentSoft: '#E8E6FB',
  quoloTile: '#FFFFFF',
  danger: '#C62828',
};

const NIGHT: ConnectorColours = {
  top: '#0D0D13',
  bottom: '#0D0D13',
  card: '#191A22',
  ink: '#F3F3F6',
  sub: '#9B9BA8',
  label: '#8B8B98',
  faint: '#6C6C78',
  chipInk: '#C9C9D2',
  accent: '#BDB9FF',
  button: '#5B52FE',
  knobOff: '#3A3B44',
  line: 'rgba(255,255,255,0.07)',
  dash: 'rgba(255,255,255,0.14)',
  shadow: 'rgba(0,0,0,0.4)',
  glow: '#5B52FE',
  glowOpacity: 0.3,
  green: 'rgba(127,218,161,0.16)',
  greenInk: '#7FDAA1',
  check: '#7FDAA1',
  checkInk: '#0D0D13',
  amberInk: '#F5C26B',
  accentSoft: 'rgba(91,82,254,0.2)',
  quoloTile: '#1C1D26',
  danger: '#F26D6D',
};

export const connectorColours = (dark: boolean): ConnectorColours => (dark ? NIGHT : DAY);

/** Lays the tinted ground of easy reading under the connector screens. */
export function connectorColoursOn(colours: ConnectorColours, easy: EasyPalette | null): ConnectorColours {
  if (!easy) return colours;
  return {
    ...colours,
    top: easy.ground,
    bottom: easy.ground,
    card: easy.surface,
    quoloTile: easy.surface,
    ink: easy.ink,
    chipInk: easy.ink,
    sub: easy.inkSoft,
    label: easy.inkSoft,
    faint: easy.inkSoft,
    line: easy.surfaceLine,
    dash: easy.surfaceLine,
  };
}

export type ChipTone = 'green' | 'amber' | 'accent';

export function chipColours(tone: ChipTone, c: ConnectorColours): { dot: string; text: string } {
  if (tone === 'amber') return { dot: c.amberInk, text: c.amberInk };
  return { dot: tone === 'green' ? c.check : c.accent, text: c.chipInk };
}
