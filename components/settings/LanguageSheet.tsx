import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Glyph } from '@/components/controls/Glyph';
import { useProgressSheet } from '@/components/layout/BottomSheet';
import { ModalLayer } from '@/components/layout/ModalLayer';
import { SheetScrim } from '@/components/layout/SheetParts';
import { backOrHome } from '@/components/library/hub/backOrHome';
import { useLanguage } from '@/components/start/LanguageProvider';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { SHEET_NARROW } from '@/lib/layout/sheetDrag';
import { LANGUAGE_CHOICES, type LanguageChoice } from '@/lib/start/languageChoice';
import { haptics } from '@/platform/haptics';

const SHEET_TRAVEL = 400;

/** A language calls itself by its own name, whatever the app speaks now. */
export const languageName = (choice: LanguageChoice): string =>
  ({ auto: t('settings.language_auto'), en: 'English', it: 'Italiano' })[choice];

interface LanguageSheetProps {
  open: boolean;
  onClose: () => void;
}

export function LanguageSheet({ open, onClose }: LanguageSheetProps) {
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const styles = useStyles();
  const { theme } = useTheme();
  const { present, panelStyle, scrimStyle } = useProgressSheet(open, onClose, SHEET_TRAVEL);
  if (!present) return null;
  return (
    // Back leaves the settings, as it does without the sheet.
    <ModalLayer onBack={() => backOrHome(router)} label={t('settings.language')}>
      <View style={styles.atBottom}>
        <Animated.View style={[styles.panel, { paddingBottom: insets.bottom + 16 }, panelStyle]}>
          <Text role="heading" style={styles.title}>
            {t('settings.language')}
          </Text>
          <LanguageRows onClose={onClose} />
          <Text style={styles.footnote}>{t('settings.language_footnote')}</Text>
        </Animated.View>
      </View>
      <Animated.View style={[StyleSheet.absoluteFill, scrimStyle]}>
        <SheetScrim color={theme.EDIT_SCRIM} label={t('settings.close_language_picker')} onPress={onClose} />
      </Animated.View>
    </ModalLayer>
  );
}

function LanguageRows({ onClose }: { onClose: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { choice: chosen, setChoice } = useLanguage();
  return (
    <View role="menu" aria-label={t('settings.language')}>
      {LANGUAGE_CHOICES.map((choice, index) => (
        <Pressable
          key={choice}
          role="menuitem"
          aria-selected={choice === chosen}
          onPress={() => {
            haptics.impact('light');
            setChoice(choice);
            onClose();
          }}
          style={({ pressed }) => [styles.row, index > 0 && styles.divided, pressed && styles.pressed]}
        >
          <Text style={styles.name}>{languageName(choice)}</Text>
          {choice === chosen && <Glyph name="check" size={20} color={theme.ACCENT_INK} />}
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    atBottom: { flex: 1, justifyContent: 'flex-end', zIndex: 1, pointerEvents: 'box-none' },
    panel: {
      ...SHEET_NARROW,
      paddingTop: 20,
      borderTopWidth: 1,
      borderTopLeftRadius: 26,
      borderTopRightRadius: 26,
      borderColor: theme.GLASS_RIM,
      backgroundColor: theme.SHEET_PANEL_FILL,
    },
    title: {
      marginHorizontal: 20,
      marginBottom: 8,
      fontSize: 20,
      fontWeight: '700',
      color: theme.TEXT_PRIMARY_ALT,
    },
    row: { minHeight: 48, marginHorizontal: 20, flexDirection: 'row', alignItems: 'center' },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.FIELD_BORDER },
    pressed: { backgroundColor: theme.SORT_ROW_PRESSED },
    name: { flex: 1, fontSize: 17, color: theme.TEXT_PRIMARY_ALT },
    footnote: {
      marginHorizontal: 20,
      marginTop: 10,
      fontSize: 13,
      lineHeight: 18,
      color: theme.SECTION_LABEL,
    },
  }),
);
