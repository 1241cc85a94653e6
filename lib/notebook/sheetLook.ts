import { iconTileFill } from '../theme/iconTiles';
import type { ThemePalette } from '../theme/palettes';
import type { Scheme } from '../theme/scheme';
import type { TileColours } from './kindColours';

/** The accent on the notebook's white ground. */
export const NOTEBOOK_INDIGO = '#5047E5';

/** Measures in points: `size` is a font's, `line` a line's height, `tracking` the space between letters. */
export const NOTEBOOK = {
  sheetRadius: 30,
  side: 20,
  grabber: { width: 38, height: 5, top: 8 },
  headerTop: 12,
  eyebrow: { size: 11, line: 14, tracking: 1.1 },
  title: { size: 26, line: 31, tracking: -0.65 },
  summary: { size: 13, line: 17 },
  headerGap: 3,
  close: 34,
  segmentTop: 16,
  segmentPad: 4,
  segmentItem: 36,
  segmentRadius: 14,
  segmentPillRadius: 10,
  badge: { height: 18, minWidth: 18, size: 11, padX: 5, gap: 6 },
  contentTop: 18,
  gap: 14,
  sectionLabel: { size: 12, tracking: 0.96 },
  newChat: { pad: 16, gap: 14, radius: 20, circle: 40, title: 16, sub: 13, dot: 22, dotRing: 2, dotLap: 6 },
  chatRow: { padY: 12, padX: 8, radius: 14, gap: 12, tile: 40, tileRadius: 12, title: 15, sub: 13, time: 12 },
  openTag: { size: 11, padY: 2, padX: 7, radius: 6 },
  hint: { pad: 16, radius: 18, title: 14, body: 13, line: 19 },
  addTile: { gap: 6, padTop: 12, padBottom: 10, radius: 16, circle: 38, label: 12, labelGap: 7 },
  matRow: { padY: 10, gap: 12, tile: 42, tileRadius: 12, title: 15, line: 13, textGap: 4 },
  bar: { height: 4, radius: 2 },
  tag: { size: 11, padY: 3, padX: 8, radius: 8 },
  empty: {
    padY: 26,
    padX: 22,
    radius: 22,
    border: 1.5,
    title: 16,
    body: 13,
    line: 19,
    maxWidth: 270,
    gap: 8,
  },
  practiceTile: { gap: 8, pad: 14, radius: 18, icon: 38, iconRadius: 11, iconGap: 14, label: 13, count: 11 },
  banner: { padY: 12, padX: 14, radius: 16, gap: 12, text: 13, line: 18, button: 32, buttonPadX: 12 },
  practiceRow: { padY: 11, gap: 12, line: 12, textGap: 5 },
  practiceEmpty: { size: 13, line: 19, padY: 14, padX: 20 },
} as const;

const { grabber, headerTop, eyebrow, title, summary, headerGap, segmentTop, segmentItem, segmentPad } =
  NOTEBOOK;

export const HEADER_HEIGHT = eyebrow.line + title.line + summary.line + 2 * headerGap;
/** What stands above a tab's list: the rim, the grabber, the header and the tabs. */
export const CHROME_HEIGHT =
  1 + grabber.top + grabber.height + headerTop + HEADER_HEIGHT + segmentTop + segmentItem + 2 * segmentPad;
/** The least height of a tab's list, without the space below its last row. */
export const LIST_FLOOR = 288;
/** Points that stay free between the window's top inset and the sheet. */
export const TOP_GAP = 8;

export const notebookListBottom = (insetBottom: number): number => insetBottom + 16;

interface SlotMeasures {
  windowH: number;
  insetTop: number;
  topGap: number;
  chrome: number;
  floor: number;
  /** The tallest list so far. */
  held: number;
}

/** The height that all tabs share: that of the tallest list seen, as far as the window has room for it. */
export function notebookSlotHeight({ windowH, insetTop, topGap, chrome, floor, held }: SlotMeasures): number {
  const room = Math.max(0, windowH - insetTop - topGap - chrome);
  return Math.round(Math.min(room, Math.max(floor, held)));
}

export interface NotebookPalette {
  panel: string;
  grabber: string;
  eyebrow: string;
  ink: string;
  quiet: string;
  faint: string;
  body: string;
  closeFill: string;
  closeInk: string;
  segmentTrack: string;
  segmentPill: string;
  segmentPillBorder: string;
  badgeOn: TileColours;
  badgeOff: TileColours;
  chatTile: TileColours;
  openTag: TileColours;
  hintFill: string;
  /** Of an upload's bar. */
  track: string;
  inChats: TileColours;
  practiceOnly: TileColours;
  emptyBorder: string;
  banner: TileColours & { button: string; buttonInk: string };
}

const dayPalette = (theme: ThemePalette): NotebookPalette => ({
  panel: '#FFFFFF',
  grabber: '#DADAE0',
  eyebrow: NOTEBOOK_INDIGO,
  ink: '#15151A',
  quiet: theme.MODAL_SUBTEXT,
  faint: theme.MODAL_SUBTEXT,
  body: '#6B6B76',
  closeFill: '#F2F2F5',
  closeInk: '#6B6B76',
  segmentTrack: '#F2F2F5',
  segmentPill: '#FFFFFF',
  segmentPillBorder: 'rgba(0,0,0,0)',
  badgeOn: { fill: '#EEEDFD', ink: NOTEBOOK_INDIGO },
  badgeOff: { fill: 'rgba(0,0,0,0.05)', ink: theme.MODAL_SUBTEXT },
  chatTile: { fill: '#F1F0FD', ink: NOTEBOOK_INDIGO },
  openTag: { fill: '#EEEDFD', ink: NOTEBOOK_INDIGO },
  hintFill: '#F7F7FA',
  track: '#F0F0F3',
  inChats: { fill: '#E6F5EF', ink: '#1B7356' },
  practiceOnly: { fill: '#EDE7FB', ink: '#6A45C9' },
  emptyBorder: '#DCDCE4',
  banner: { fill: '#F4F3FE', ink: '#3B33B8', button: NOTEBOOK_INDIGO, buttonInk: '#FFFFFF' },
});

function nightPalette(theme: ThemePalette): NotebookPalette {
  const accent = { fill: theme.ACCENT_SOFT, ink: theme.ACCENT_INK };
  const photo = '#B99AF5';
  return {
    panel: theme.SHEET_PANEL_FILL,
    grabber: theme.SHEET_GRABBER,
    eyebrow: theme.ACCENT_INK,
    ink: theme.TEXT_PRIMARY_ALT,
    quiet: theme.MODAL_SUBTEXT,
    faint: theme.STATE_DETAIL,
    body: theme.MODAL_SUBTEXT,
    closeFill: theme.CANCEL_FILL,
    closeInk: theme.FORM_SUB,
    segmentTrack: theme.ROW_PRESSED,
    segmentPill: theme.FIELD_BG,
    segmentPillBorder: theme.FIELD_BORDER,
    badgeOn: accent,
    badgeOff: { fill: theme.ROW_PRESSED, ink: theme.MODAL_SUBTEXT },
    chatTile: accent,
    openTag: accent,
    hintFill: theme.ROW_PRESSED,
    track: theme.ROW_PRESSED,
    inChats: { fill: theme.SUCCESS_FILL, ink: theme.SUCCESS_TEXT },
    practiceOnly: { fill: iconTileFill(photo, theme, 'dark'), ink: photo },
    emptyBorder: theme.ROW_DIVIDER,
    banner: { ...accent, button: theme.ACCENT, buttonInk: '#FFFFFF' },
  };
}

export const notebookPalette = (palette: ThemePalette, scheme: Scheme): NotebookPalette =>
  scheme === 'dark' ? nightPalette(palette) : dayPalette(palette);

/** The ground of the sheet's tiles and groups. */
export const tileSurface = (palette: ThemePalette, scheme: Scheme): { fill: string; border: string } =>
  scheme === 'dark'
    ? { fill: palette.GLASS_FILL, border: palette.ROW_DIVIDER }
    : { fill: '#FAFAFC', border: '#EEEEF2' };
