import { StyleSheet } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { ICON_STROKE } from '@/components/controls/Glyph';

const GLYPHS = {
  moon: 'M20.4 13.6a8.6 8.6 0 1 1-10-10 6.8 6.8 0 0 0 10 10Z',
  pencil: 'M4 20l1.1-4.6L16.3 4.2a2.1 2.1 0 0 1 3 0l.5.5a2.1 2.1 0 0 1 0 3L8.6 18.9ZM14.3 6.2l3.5 3.5',
  award: 'M12 3a6 6 0 1 1 0 12 6 6 0 0 1 0-12ZM8.4 13.9 7 21.5l5-2.9 5 2.9-1.4-7.6',
} as const;

interface LimitGlyphProps {
  name: keyof typeof GLYPHS;
  size: number;
  color: string;
}

/** The outline glyphs of the limit card and bar, a touch heavier than the app's others beside bold text. */
export const LimitGlyph = ({ name, size, color }: LimitGlyphProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden style={[styles.glyph]}>
    <Path
      d={GLYPHS[name]}
      stroke={color}
      strokeWidth={ICON_STROKE + 0.15}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

// A long text beside it shrinks instead.
const styles = StyleSheet.create({ glyph: { flexShrink: 0 } });
