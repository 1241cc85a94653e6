import { Pressable, StyleSheet } from 'react-native';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { androidShadow } from '@/lib/theme/shadows';
import { Glyph } from './Glyph';

interface GlassBackButtonProps {
  onPress: () => void;
  /** "Back" when not given. */
  label?: string;
}

export function GlassBackButton({ onPress, label }: GlassBackButtonProps) {
  useLanguageUpdates();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      aria-label={label ?? t('common.back')}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Glyph name="chevron-left" size={20} color={theme.ICON_CHROME} />
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    button: {
      width: 40,
      height: 40,
      borderRadius: 20,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: theme.HEADER_GLASS_BORDER,
      backgroundColor: theme.HEADER_GLASS_FILL,
      ...androidShadow(theme.TEXT_PRIMARY_DEEP, 1, 0.06, 3),
    },
    pressed: { opacity: 0.7 },
  }),
);
