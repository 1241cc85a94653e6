import { type ColorValue, StyleSheet, View } from 'react-native';
import { barWidth } from '@/lib/usage/usageRows';

interface UsageBarProps {
  /** 0 to 1. */
  fraction: number;
  ink: ColorValue;
  track: ColorValue;
}

/** Drawn beside figures that say the same in words. */
export const UsageBar = ({ fraction, ink, track }: UsageBarProps) => (
  <View style={[styles.bar, { backgroundColor: track }]}>
    <View style={[styles.bar, { width: barWidth(fraction), backgroundColor: ink }]} />
  </View>
);

const styles = StyleSheet.create({ bar: { height: 8, borderRadius: 4, overflow: 'hidden' } });
