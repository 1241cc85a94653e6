import { memo, useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Glyph } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { TrashColours } from '@/lib/library/trash/trashColours';
import type { TrashRow } from '@/lib/library/trash/trashRows';

const LEAVE_MS = 220;
/** Points that a leaving row slides to the right while it fades. */
const LEAVE_TRAVEL = 28;

interface RowProps {
  row: TrashRow;
  colours: TrashColours;
  /** The colour of its dot. */
  dot: string;
  selecting: boolean;
  ticked: boolean;
  /** Is being restored or deleted. */
  busy: boolean;
  /** Is done, and fades away. */
  leaving: boolean;
  divider: boolean;
  onToggle: (row: TrashRow) => void;
  onRestore: (row: TrashRow) => void;
  /** Has faded away. */
  onGone: (row: TrashRow) => void;
}

/** Something that was deleted. */
export const Row = memo(function Row(props: RowProps) {
  const { row, colours, selecting, ticked, busy, leaving, divider, onToggle, onGone } = props;
  const styles = useStyles();
  const shown = useSharedValue(1);

  useEffect(() => {
    if (!leaving) {
      shown.set(1);
      return;
    }
    const gone = () => onGone(row);
    shown.set(
      withTiming(0, { duration: LEAVE_MS }, (finished) => {
        'worklet';
        if (finished) scheduleOnRN(gone);
      }),
    );
  }, [leaving, row, onGone, shown]);

  const fade = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ translateX: (1 - shown.get()) * LEAVE_TRAVEL }],
  }));

  return (
    <Animated.View style={fade}>
      {divider && <View style={styles.divider} />}
      {selecting ? (
        <Pressable
          role="checkbox"
          aria-checked={ticked}
          aria-label={[row.title, row.where, row.left].join(', ')}
          disabled={busy || leaving}
          onPress={() => onToggle(row)}
          style={[styles.row, ticked && { backgroundColor: colours.rowSelected }]}
        >
          <Check ticked={ticked} colours={colours} />
          <RowFace {...props} />
        </Pressable>
      ) : (
        <View style={styles.row}>
          <RowFace {...props} />
          {busy ? <Spinner color={colours.noSubjectDot} style={styles.spinner} /> : <Restore {...props} />}
        </View>
      )}
    </Animated.View>
  );
});

function Check({ ticked, colours }: Pick<RowProps, 'ticked' | 'colours'>) {
  const look = ticked
    ? { borderColor: colours.checkFill, backgroundColor: colours.checkFill }
    : { borderColor: colours.checkBorder };
  return (
    <View style={[useStyles().check, look]}>
      {ticked && <Glyph name="check" size={15} color={colours.checkMark} />}
    </View>
  );
}

function RowFace({ row, dot, colours }: Pick<RowProps, 'row' | 'dot' | 'colours'>) {
  const styles = useStyles();
  return (
    <>
      <View style={[styles.dot, { backgroundColor: dot }]} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.title}>
          {row.title}
        </Text>
        <View style={styles.facts}>
          <Text numberOfLines={1} style={styles.fact}>
            {row.where} ·
          </Text>
          <Text numberOfLines={1} style={[styles.fact, row.urgent && { color: colours.urgent }]}>
            {row.left}
          </Text>
        </View>
      </View>
    </>
  );
}

function Restore({ row, leaving, onRestore }: Pick<RowProps, 'row' | 'leaving' | 'onRestore'>) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      aria-label={t('trash.restore_a11y', { title: row.title })}
      disabled={leaving}
      hitSlop={6}
      onPress={() => onRestore(row)}
      style={({ pressed }) => [styles.restore, pressed && styles.pressed]}
    >
      <Glyph name="rotate-ccw" size={14} color={theme.ACCENT_INK} />
      <Text style={styles.restoreLabel}>{t('trash.restore')}</Text>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    row: {
      minHeight: 66,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
    },
    divider: { height: StyleSheet.hairlineWidth, marginLeft: 38, backgroundColor: theme.MENU_BORDER },
    check: {
      width: 24,
      height: 24,
      borderRadius: 12,
      borderWidth: 2,
      alignItems: 'center',
      justifyContent: 'center',
    },
    dot: { width: 10, height: 10, borderRadius: 5 },
    words: { flex: 1, gap: 3 },
    title: { fontSize: 16, lineHeight: 21, fontWeight: '600', color: theme.TEXT_PRIMARY_ALT },
    // Where both don't fit beside each other, the countdown stands below the place.
    facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 4 },
    fact: { maxWidth: '100%', fontSize: 13, lineHeight: 18, color: theme.MODAL_SUBTEXT },
    spinner: { width: 44 },
    restore: {
      height: 36,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 12,
      borderRadius: 18,
      backgroundColor: theme.ACCENT_SOFT,
    },
    restoreLabel: { fontSize: 14, fontWeight: '600', color: theme.ACCENT_INK },
    pressed: { opacity: 0.6 },
  }),
);
