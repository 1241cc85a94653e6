import type { Scheme } from '@/lib/theme/scheme';

/** Sizes of the limit card and of the bar in the composer's place, in points. */
export const LIMIT_CARD = {
  radius: 30,
  padTop: 18,
  padX: 16,
  padBottom: 12,
  gap: 12,
  tile: 36,
  tileRadius: 12,
  glyph: 18,
  title: 16,
  sub: 13.5,
  rowRadius: 16,
  rowPadY: 10,
  rowPadX: 12,
  rowText: 14.5,
  rowGlyph: 14,
  saved: 12,
  button: 46,
  buttonText: 15.5,
  buttonGlyph: 16,
  bar: 52,
  barRadius: 26,
  barGlyph: 17,
  barText: 15,
  pill: 32,
  pillText: 14,
} as const;

const ACTION = { button: '#5B4FE0', pill: '#5B4FE0', buttonText: '#FFFFFF', pillText: '#FFFFFF' } as const;

const COLOURS = {
  light: {
    ...ACTION,
    fill: '#F2F2F5',
    tile: '#FFFFFF',
    glyph: '#5B4FE0',
    title: '#121214',
    sub: '#6B6B73',
    row: '#FFFFFF',
    rowText: '#3A3A40',
    rowGlyph: '#8A8A92',
    saved: '#6B6B73',
  },
  dark: {
    ...ACTION,
    fill: '#27282C',
    tile: '#36373D',
    glyph: '#A29EFF',
    title: '#F5F6FA',
    sub: '#A6A6AF',
    row: '#36373D',
    rowText: '#E4E4E9',
    rowGlyph: '#9A9AA3',
    saved: '#B0B0B8',
  },
} as const;

export const limitColours = (scheme: Scheme) => COLOURS[scheme];
