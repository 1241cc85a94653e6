import { type ColorValue, StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { SEEK_STEP_SECONDS } from '@/lib/recording/lessons/playback';

const BACK = {
  arc: 'M3.005 12.314A9 9 0 1 0 7.775 4.053',
  head: 'M9.221 1.087L7.775 4.053L11.043 4.513',
};
/** The same in a mirror. */
const FORWARD = {
  arc: 'M20.995 12.314A9 9 0 1 1 16.225 4.053',
  head: 'M14.779 1.087L16.225 4.053L12.957 4.513',
};

interface SkipGlyphProps {
  direction: 'back' | 'forward';
  color: ColorValue;
}

/** An arrow round the seconds that the button skips. */
export function SkipGlyph({ direction, color }: SkipGlyphProps) {
  const { arc, head } = direction === 'back' ? BACK : FORWARD;
  const line = { stroke: color, strokeWidth: 1.8, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  return (
    <View aria-hidden style={styles.box}>
      <Svg width={32} height={32} viewBox="0 0 24 24" fill="none">
        <Path d={arc} {...line} />
        <Path d={head} {...line} />
      </Svg>
      <View style={styles.middle}>
        <Text allowFontScaling={false} style={[styles.seconds, { color }]}>
          {SEEK_STEP_SECONDS}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', paddingTop: 2 },
  seconds: { fontSize: 12, fontWeight: '700', fontVariant: ['tabular-nums'] },
});
