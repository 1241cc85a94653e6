import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { MAP_DOT_STEP } from '@/lib/study/map/mapView';
import { Path, Svg } from '@/platform/vectors';

interface DotGroundProps {
  /** Whole multiples of `MAP_DOT_STEP`. */
  width: number;
  height: number;
  color: string;
}

/** One path for all dots: a line without a length whose round ends make the dot. */
function dots(width: number, height: number): string {
  const line = `h.01m${MAP_DOT_STEP - 0.01} 0`.repeat(width / MAP_DOT_STEP);
  const half = MAP_DOT_STEP / 2;
  return Array.from(
    { length: height / MAP_DOT_STEP },
    (_, row) => `M${half} ${row * MAP_DOT_STEP + half}${line}`,
  ).join('');
}

/** The dotted background. It stays where it is while the map moves. */
export const DotGround = memo(function DotGround({ width, height, color }: DotGroundProps) {
  return (
    <View aria-hidden style={styles.ground}>
      <Svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} fill="none">
        <Path d={dots(width, height)} stroke={color} strokeWidth={2} strokeLinecap="round" />
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({
  // The last cells reach beyond the screen, which a browser could otherwise scroll to.
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
