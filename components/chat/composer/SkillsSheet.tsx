import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { BottomSheet } from '@/components/layout/BottomSheet';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { type Skill, type SkillRow, skillRows } from '@/lib/chat/composer/skills';
import { SKILL_GLYPH } from './skillGlyphs';

/** Points between the closed and the open sheet. */
const TRAVEL = 560;

interface SkillsSheetProps {
  open: boolean;
  current: Skill;
  onSelect: (skill: Skill) => void;
  onClose: () => void;
}

/** Where the student chooses how the tutor answers in this chat. */
export function SkillsSheet({ open, current, onSelect, onClose }: SkillsSheetProps) {
  const styles = useStyles();
  const [room, setRoom] = useState(0);
  const [needed, setNeeded] = useState(0);
  // With large text or in a low window the rows scroll, and leave the drag to the header.
  const scrolls = room > 0 && needed > room + 1;
  const header = <SheetHeader onClose={onClose} />;
  return (
    <BottomSheet
      open={open}
      onClose={onClose}
      label={t('skills.title')}
      scrimLabel={t('skills.close')}
      travel={TRAVEL}
      header={scrolls ? header : undefined}
      style={styles.panel}
    >
      {!scrolls && header}
      <ScrollView
        scrollEnabled={scrolls}
        onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
        onContentSizeChange={(_, height) => setNeeded(height)}
        style={styles.list}
      >
        {skillRows(current).map((row) => (
          <SkillChoice key={row.skill} row={row} onSelect={onSelect} />
        ))}
      </ScrollView>
    </BottomSheet>
  );
}

function SheetHeader({ onClose }: { onClose: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.header}>
      <View style={styles.words}>
        <Text role="heading" style={styles.title}>
          {t('skills.title')}
        </Text>
        <Text style={styles.sub}>{t('skills.subtitle')}</Text>
      </View>
      <Pressable
        role="button"
        aria-label={t('common.close')}
        hitSlop={4}
        onPress={onClose}
        style={({ pressed }) => [styles.close, pressed && styles.pressed]}
      >
        <Glyph name="x" size={18} color={theme.TEXT_PRIMARY} />
      </Pressable>
    </View>
  );
}

function SkillChoice({ row, onSelect }: { row: SkillRow; onSelect: (skill: Skill) => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { skill, label, description, selected } = row;
  return (
    <Pressable
      role="button"
      aria-label={`${label}. ${description}`}
      aria-selected={selected}
      onPress={() => onSelect(skill)}
      style={({ pressed }) => [styles.row, selected && styles.rowSelected, pressed && styles.pressed]}
    >
      <View style={[styles.tile, selected && styles.tileSelected]}>
        <Glyph name={SKILL_GLYPH[skill]} size={20} color={selected ? theme.ACCENT_INK : theme.TEXT_PRIMARY} />
      </View>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        <Text style={styles.sub}>{description}</Text>
      </View>
      <View style={styles.check}>
        {selected && <Glyph name="check" size={20} color={theme.ACCENT_INK} />}
      </View>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    panel: { paddingHorizontal: 12 },
    list: { flexGrow: 0, flexShrink: 1 },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 10, paddingBottom: 10 },
    words: { flex: 1 },
    title: { fontSize: 20, fontWeight: '700', color: theme.TEXT_PRIMARY },
    sub: { fontSize: 14, lineHeight: 19, color: theme.MODAL_SUBTEXT },
    close: {
      width: 36,
      height: 36,
      borderRadius: 18,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.CANCEL_FILL,
    },
    row: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingVertical: 8,
      paddingHorizontal: 10,
      borderRadius: 16,
    },
    rowSelected: { backgroundColor: theme.ACCENT_SOFT },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    tile: {
      width: 40,
      height: 40,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.CANCEL_FILL,
    },
    tileSelected: { backgroundColor: theme.ACCENT_TILE },
    label: { fontSize: 17, fontWeight: '600', color: theme.TEXT_PRIMARY },
    check: { width: 20 },
  }),
);
