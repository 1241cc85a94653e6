import { LinearGradient } from 'expo-linear-gradient';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { hexToRgba } from '@/lib/theme/colourMaths';

export const WASH_ALPHA = 0.3;
export const WATERMARK_SIZE = 128;
export const WATERMARK_ALPHA = 0.16;
export const WATERMARK_TOP = -16;
export const WATERMARK_RIGHT = 8;

interface HeaderWatermarkProps {
  /** "#RRGGBB" */
  tint: string;
  topInset: number;
  glyph: (colour: string, size: number) => ReactElement;
  washAlpha?: number;
  glyphColor?: string;
  glyphTop?: number;
  glyphSize?: number;
  glyphRight?: number;
}

/** The tinted light and the large tilted glyph behind a page's header. It reaches up under the status bar. */
export function HeaderWatermark({
  tint,
  topInset,
  glyph,
  washAlpha = WASH_ALPHA,
  glyphColor = hexToRgba(tint, WATERMARK_ALPHA),
  glyphTop = WATERMARK_TOP,
  glyphSize = WATERMARK_SIZE,
  glyphRight = WATERMARK_RIGHT,
}: HeaderWatermarkProps) {
  return (
    <View style={[styles.band, { top: -topInset, height: topInset + 200 }]} aria-hidden>
      <LinearGradient
        colors={[hexToRgba(tint, washAlpha), hexToRgba(tint, 0)]}
        style={StyleSheet.absoluteFill}
      />
      <View style={[styles.glyph, { top: 2 * topInset + glyphTop, right: glyphRight }]}>
        {glyph(glyphColor, glyphSize)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  band: { position: 'absolute', left: 0, right: 0, overflow: 'hidden', pointerEvents: 'none' },
  glyph: { position: 'absolute', transform: [{ rotate: '-8deg' }] },
});
