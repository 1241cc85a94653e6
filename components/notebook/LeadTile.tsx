import { View } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import type { LeadTile as Lead, TileGlyph } from '@/lib/notebook/kindColours';
import type { PracticeKind } from '@/lib/notebook/practice';

const GLYPHS: Readonly<Record<TileGlyph, GlyphName>> = {
  pencil: 'edit-2',
  link: 'link',
  doc: 'file-text',
  page: 'file',
  slides: 'board',
  sheet: 'grid',
  mic: 'mic',
  image: 'image',
  chat: 'message-square',
};

export const PRACTICE_GLYPHS: Readonly<Record<PracticeKind, GlyphName>> = {
  flashcards: 'layers',
  quiz: 'checklist',
  audio: 'headphones',
  map: 'network',
};

export const tileGlyph = (glyph: TileGlyph): GlyphName => GLYPHS[glyph];

interface GlyphTileProps {
  glyph: GlyphName;
  fill: string;
  ink: string;
  size: number;
  radius: number;
  glyphSize: number;
}

/** A glyph on a coloured ground. */
export const GlyphTile = ({ glyph, fill, ink, size, radius, glyphSize }: GlyphTileProps) => (
  <View
    style={{
      width: size,
      height: size,
      borderRadius: radius,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: fill,
    }}
  >
    <Glyph name={glyph} size={glyphSize} color={ink} />
  </View>
);

interface LeadTileProps extends Pick<GlyphTileProps, 'size' | 'radius' | 'glyphSize'> {
  lead: Lead;
}

export const LeadTile = ({ lead, ...measures }: LeadTileProps) => (
  <GlyphTile {...measures} glyph={tileGlyph(lead.glyph)} fill={lead.fill} ink={lead.ink} />
);
