import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { useReduceMotion } from '@/components/layout/useReduceMotion';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import {
  SIDEBAR_HIGHLIGHT_MS,
  SIDEBAR_ROW_GAP,
  SIDEBAR_ROW_HEIGHT,
  SIDEBAR_ROWS,
  SIDEBAR_SELECTED_INK,
  SIDEBAR_SELECTED_TINT,
  type SidebarRow,
  sidebarHighlightY,
} from '@/lib/layout/sidebar';
import { QUICK_NOTES_LABEL } from '@/lib/library/subjects/subjects';
import { panelColours } from '@/lib/panels/panelColours';

const ROWS: Readonly<Record<SidebarRow, { glyph: GlyphName; label: () => string }>> = {
  library: { glyph: 'grid', label: () => t('library.title') },
  schedule: { glyph: 'calendar', label: () => t('schedule.title') },
  recordings: { glyph: 'mic', label: () => t('recs.title') },
  timer: { glyph: 'clock', label: () => t('timer.card_title') },
  notes: { glyph: 'edit-3', label: QUICK_NOTES_LABEL },
};

interface SidebarRowsProps {
  marked: SidebarRow | null;
  onPress: (row: SidebarRow) => void;
}

/** The sidebar's places, with a band that slides to the one that is open. */
export function SidebarRows({ marked, onPress }: SidebarRowsProps) {
  const styles = useStyles();
  const { resolved, theme } = useTheme();
  const reduceMotion = useReduceMotion();
  const highlightY = useSharedValue(marked ? sidebarHighlightY(marked) : 0);
  useEffect(() => {
    if (!marked) return;
    const y = sidebarHighlightY(marked);
    highlightY.set(
      reduceMotion ? y : withTiming(y, { duration: SIDEBAR_HIGHLIGHT_MS, easing: Easing.out(Easing.cubic) }),
    );
  }, [marked, reduceMotion, highlightY]);
  const band = useAnimatedStyle(() => ({ transform: [{ translateY: highlightY.get() }] }));

  return (
    <View role="navigation" style={styles.rows}>
      {marked && <Animated.View style={[styles.band, band]} />}
      {SIDEBAR_ROWS.map((row) => {
        const selected = row === marked;
        const ink = selected ? SIDEBAR_SELECTED_INK[resolved] : panelColours(theme, resolved).ink;
        return (
          <Pressable
            key={row}
            role="button"
            aria-label={ROWS[row].label()}
            aria-selected={selected}
            onPress={() => onPress(row)}
            style={({ pressed }) => [styles.row, pressed && !selected && styles.pressed]}
          >
            <Glyph name={ROWS[row].glyph} size={19} color={ink} />
            <Text numberOfLines={1} style={[styles.label, { color: ink }, selected && styles.selected]}>
              {ROWS[row].label()}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    rows: { gap: SIDEBAR_ROW_GAP, paddingHorizontal: 10 },
    band: {
      position: 'absolute',
      top: 0,
      left: 10,
      right: 10,
      height: SIDEBAR_ROW_HEIGHT,
      borderRadius: 12,
      backgroundColor: SIDEBAR_SELECTED_TINT,
    },
    row: {
      height: SIDEBAR_ROW_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 12,
      borderRadius: 12,
    },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    label: { flex: 1, fontSize: 16, fontWeight: '500', letterSpacing: -0.2 },
    selected: { fontWeight: '700' },
  }),
);
