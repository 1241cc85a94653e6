import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { noteAccount } from '@/lib/account/activeAccount';
import { showAlert } from '@/lib/controls/dialogs';
import { failedFileMessage } from '@/lib/documents/upload/documentUploadPorts';
import type { SourceRow } from '@/lib/notebook/practiceRequest';
import { LeadTile } from './LeadTile';

interface SourceChoiceProps {
  source: SourceRow;
  checked: boolean;
  /** The colour of the line above the row. */
  divider: string | null;
  onToggle: () => void;
}

/** Something of the topic that practice can be made from. A file that couldn't be read says why instead. */
export function SourceChoice({ source, checked, divider, onToggle }: SourceChoiceProps) {
  const { title, kindLine, lead, failed } = source;
  const styles = useStyles();
  const { theme } = useTheme();
  async function explain({ kind, ...file }: NonNullable<SourceRow['failed']>): Promise<void> {
    const sameAccount = noteAccount();
    const words = await failedFileMessage(file, undefined, kind);
    if (sameAccount()) showAlert(title, words);
  }
  return (
    <Pressable
      role="checkbox"
      aria-label={`${title}, ${kindLine}`}
      aria-checked={checked}
      onPress={() => (failed ? void explain(failed) : onToggle())}
      style={({ pressed }) => [
        styles.row,
        divider !== null && { borderTopWidth: 1, borderTopColor: divider },
        pressed && styles.pressed,
      ]}
    >
      <View style={[styles.content, failed && styles.failed]}>
        <LeadTile lead={lead} size={36} radius={11} glyphSize={18} />
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          <Text numberOfLines={1} style={styles.line}>
            {kindLine}
          </Text>
        </View>
        {failed ? (
          <Glyph name="alert-circle" size={22} color={theme.FORM_SUB} />
        ) : (
          <View style={[styles.box, checked && styles.boxChecked]}>
            {checked && <Glyph name="check" size={16} color="#fff" />}
          </View>
        )}
      </View>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    row: { paddingVertical: 10, paddingHorizontal: 14 },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    content: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    failed: { opacity: 0.55 },
    words: { flex: 1, gap: 2 },
    title: { fontSize: 15, fontWeight: '600', letterSpacing: -0.2, color: theme.TEXT_PRIMARY_ALT },
    line: { fontSize: 12.5, color: theme.MODAL_SUBTEXT },
    box: {
      width: 24,
      height: 24,
      borderRadius: 7,
      borderWidth: 1.5,
      alignItems: 'center',
      justifyContent: 'center',
      borderColor: theme.FIELD_BORDER,
    },
    boxChecked: { borderColor: theme.ACCENT, backgroundColor: theme.ACCENT },
  }),
);
