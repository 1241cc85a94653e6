import { type CatalogueKey, t } from '@/i18n';
import { iconTileFill } from '../theme/iconTiles';
import type { ThemePalette } from '../theme/palettes';
import type { Scheme } from '../theme/scheme';

/** What stands on the notebook's coloured tiles. */
export type TileGlyph = 'pencil' | 'link' | 'doc' | 'page' | 'slides' | 'sheet' | 'image' | 'mic' | 'chat';

export interface TileColours {
  fill: string;
  ink: string;
}

/** A glyph on its coloured tile, at the start of a row. */
export interface LeadTile extends TileColours {
  kind: 'tile';
  glyph: TileGlyph;
}

/** The ways to add a material. Each also lends its colours to a kind of practice. */
export type AddKey = 'text' | 'link' | 'pdf' | 'recording';

export interface AddRow {
  key: AddKey;
  glyph: TileGlyph;
  lightTile: string;
  lightInk: string;
  darkInk: string;
}

export const ADD_MENU: readonly AddRow[] = [
  { key: 'text', glyph: 'pencil', lightTile: '#FDF1D6', lightInk: '#9A6A05', darkInk: '#F2B84B' },
  { key: 'link', glyph: 'link', lightTile: '#E2ECFD', lightInk: '#1F5BC4', darkInk: '#7AA7F5' },
  { key: 'pdf', glyph: 'doc', lightTile: '#DCF3EF', lightInk: '#0B6E63', darkInk: '#4FC7B5' },
  { key: 'recording', glyph: 'mic', lightTile: '#FBE4E3', lightInk: '#C24A4A', darkInk: '#F08A8A' },
];

/** The short labels of the tiles that add a material. */
export const ADD_TILES: readonly { key: AddKey; label: CatalogueKey }[] = [
  { key: 'text', label: 'notebook.tile_text' },
  { key: 'link', label: 'notebook.tile_link' },
  { key: 'pdf', label: 'notebook.tile_pdf' },
  { key: 'recording', label: 'notebook.tile_recording' },
];

/** On the notebook's white ground the kinds are a shade calmer than in a menu. */
const KIND_LIGHT: Readonly<Record<AddKey, TileColours>> = {
  text: { fill: '#FBF0D9', ink: '#946410' },
  link: { fill: '#E5EDFD', ink: '#2C58CF' },
  pdf: { fill: '#DFF3EC', ink: '#1B7356' },
  recording: { fill: '#FBE5E5', ink: '#B33636' },
};

export function addRow(key: AddKey): AddRow {
  const row = ADD_MENU.find((candidate) => candidate.key === key);
  if (!row) throw new Error(`no Add row ${key}`);
  return row;
}

export const darkTile = (ink: string, palette: ThemePalette): TileColours => ({
  fill: iconTileFill(ink, palette, 'dark'),
  ink,
});

export const addTileColours = (row: AddRow, palette: ThemePalette, scheme: Scheme): TileColours =>
  scheme === 'dark' ? darkTile(row.darkInk, palette) : { fill: row.lightTile, ink: row.lightInk };

/** The colours of a kind, wherever the notebook shows it. */
export const addTileCircle = (key: AddKey, palette: ThemePalette, scheme: Scheme): TileColours =>
  scheme === 'dark' ? addTileColours(addRow(key), palette, scheme) : KIND_LIGHT[key];

/** "Link, A YouTube video or a web page" */
export const addRowLabel = ({ key }: Pick<AddRow, 'key'>): string =>
  `${t(`add.${key}_title`)}, ${t(`add.${key}_subtitle`)}`;
