import { StyleSheet, View } from 'react-native';
import { GlobalBackground } from '@/components/theme/ThemeProvider';

/** Behind the cards of a wide chat. */
export const WideGround = () => (
  <View style={styles.ground}>
    <GlobalBackground />
  </View>
);

const styles = StyleSheet.create({
  ground: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
