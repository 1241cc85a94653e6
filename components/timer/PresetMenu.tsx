import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { SheetButton } from './SheetButton';

interface PresetMenuProps {
  canRemove: boolean;
  onEdit: () => void;
  onRemove: () => void;
  onCancel: () => void;
}

/** What can be done with a preset that was held. */
export function PresetMenu({ canRemove, onEdit, onRemove, onCancel }: PresetMenuProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <>
      <View style={styles.rows}>
        <Row glyph="edit-2" label={t('duration_sheet.edit')} ink={theme.TEXT_PRIMARY} onPress={onEdit} />
        <View style={styles.divider} />
        <Row
          glyph="trash-2"
          label={t('duration_sheet.remove')}
          ink={theme.DELETE_RED}
          disabled={!canRemove}
          onPress={onRemove}
        />
      </View>
      <SheetButton label={t('common.cancel')} onPress={onCancel} />
    </>
  );
}

interface RowProps {
  glyph: GlyphName;
  label: string;
  ink: string;
  disabled?: boolean;
  onPress: () => void;
}

function Row({ glyph, label, ink, disabled = false, onPress }: RowProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <Glyph name={glyph} size={20} color={ink} />
      <Text style={[styles.label, { color: ink }]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    rows: { borderRadius: 20, overflow: 'hidden', backgroundColor: theme.FIELD_TINT },
    row: { minHeight: 56, paddingHorizontal: 18, flexDirection: 'row', alignItems: 'center', gap: 14 },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    disabled: { opacity: 0.4 },
    label: { flex: 1, fontSize: 17, fontWeight: '500' },
    divider: { height: StyleSheet.hairlineWidth, marginLeft: 52, backgroundColor: theme.ROW_DIVIDER },
  }),
);
