import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * Holds the list that scrolls under a screen's header. A platform that can fade the list out under the header would do
 * it over `height` points; none that the app runs on does.
 */
export const TopFadeMask = ({ children }: { height: number; children: ReactNode }) => (
  <View style={styles.fill}>{children}</View>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
