import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { GLYPH_PATHS, type GlyphName } from './glyphPaths';

export type { GlyphName } from './glyphPaths';

interface OutlineGlyphProps {
  name: GlyphName;
  size: number;
  color: string;
  /** In units of the glyph's square of 24. */
  strokeWidth?: number;
  style?: StyleProp<ViewStyle>;
}

/** One of the app's line drawings. Whatever it stands on says in words what it means. */
export const OutlineGlyph = ({ name, size, color, strokeWidth = 2, style }: OutlineGlyphProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden style={style}>
    <Path
      d={GLYPH_PATHS[name]}
      stroke={color}
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);
