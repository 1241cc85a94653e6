import { Pressable, StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { useHubHeaderStyles } from './hubHeaderStyles';

interface LibraryBackPillProps {
  onPress: () => void;
  /** "Library" when left out. */
  label?: string;
  ink?: string;
  maxWidth?: number;
}

/** The back button of a page that the library leads to. */
export function LibraryBackPill({ onPress, label, ink, maxWidth }: LibraryBackPillProps) {
  useLanguageUpdates();
  const styles = useHubHeaderStyles();
  const { theme } = useTheme();
  const name = label ?? t('library.title');
  return (
    <Pressable
      role="button"
      aria-label={name}
      onPress={onPress}
      style={({ pressed }) => [styles.backPill, { maxWidth }, pressed && own.pressed]}
    >
      <Glyph name="chevron-left" size={20} color={ink ?? theme.BACK_LABEL} />
      <Text
        numberOfLines={1}
        style={[styles.backLabel, styles.backLabelFit, ink !== undefined && { color: ink }]}
      >
        {name}
      </Text>
    </Pressable>
  );
}

const own = StyleSheet.create({ pressed: { opacity: 0.7 } });
