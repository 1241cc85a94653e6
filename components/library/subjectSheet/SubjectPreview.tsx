import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { SubjectDraft } from '@/lib/library/subjects/subjectDraft';
import { COMPACT } from '@/lib/library/subjects/subjectSheetLayout';
import { gradFor } from '@/lib/theme/subjectGradients';
import { CARD_INK, CARD_TEXT_SHADOW } from '@/lib/theme/subjectInks';
import { SubjectSurface } from '../SubjectSurface';
import { subjectIcon } from '../subjectIcon';

interface SubjectPreviewProps {
  subjectId: string;
  draft: SubjectDraft;
  subtitle: string;
  /** Lower, with both texts on one line, while the keyboard takes half of the window. */
  compact: boolean;
  style: StyleProp<ViewStyle>;
}

/** The tile as it will look. */
export function SubjectPreview({ subjectId, draft, subtitle, compact, style }: SubjectPreviewProps) {
  const { resolved } = useTheme();
  return (
    <SubjectSurface
      colour={draft.color}
      grad={gradFor(draft.color, resolved)}
      style={[styles.tile, compact ? styles.compactTile : styles.roomyTile, style]}
    >
      {subjectIcon(subjectId, CARD_INK, compact ? 22 : 26, CARD_TEXT_SHADOW, draft.icon)}
      <View style={[styles.words, compact && styles.compactWords]}>
        <Text numberOfLines={compact ? 1 : 2} style={styles.name}>
          {draft.name.trim() || t('folder.name_placeholder')}
        </Text>
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      </View>
    </SubjectSurface>
  );
}

const styles = StyleSheet.create({
  tile: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
    paddingHorizontal: 18,
  },
  roomyTile: { minHeight: 84, paddingVertical: 12 },
  compactTile: { height: COMPACT.heroH },
  words: { flexShrink: 1, gap: 2 },
  compactWords: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  name: {
    flexShrink: 1,
    fontSize: 18,
    lineHeight: 22,
    fontWeight: '700',
    letterSpacing: -0.3,
    color: CARD_INK,
    ...CARD_TEXT_SHADOW,
  },
  subtitle: {
    flexShrink: 0,
    fontSize: 13,
    lineHeight: 17,
    fontWeight: '500',
    color: CARD_INK,
    ...CARD_TEXT_SHADOW,
  },
});
