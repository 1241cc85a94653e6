import { View } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';
import { useShareStyles } from './shareStyles';

export function IconTile({ icon }: { icon: GlyphName }) {
  const styles = useShareStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.iconTile}>
      <Glyph name={icon} size={18} color={theme.ACCENT_INK} />
    </View>
  );
}
