import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/components/theme/ThemeProvider';

const HEIGHTS = [4, 10, 16, 10, 4];

/** A voice, as five bars. */
export function WaveBars({ color }: { color?: string }) {
  const { theme } = useTheme();
  return (
    <View style={styles.box}>
      {HEIGHTS.map((height, place) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars never change
          key={place}
          style={[styles.bar, { height, backgroundColor: color ?? theme.TEXT_PRIMARY }]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { height: 16, flexDirection: 'row', alignItems: 'center', gap: 2 },
  bar: { width: 2.2, borderRadius: 1.1 },
});
