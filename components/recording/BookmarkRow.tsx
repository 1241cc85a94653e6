import type { Ref } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { Spinner } from '@/components/controls/Spinner';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { BookmarkEntry } from '@/lib/recording/lessons/bookmarks';
import { flagTimeLabel } from '@/lib/recording/parts/recordingWords';
import { iconTileFill } from '@/lib/theme/iconTiles';

interface BookmarkRowProps {
  bookmark: BookmarkEntry;
  divided: boolean;
  /** It is being renamed or deleted. */
  busy: boolean;
  /** Its menu can be opened. */
  menuReady: boolean;
  moreRef: Ref<View>;
  onPlay: () => void;
  onMore: () => void;
}

export function BookmarkRow(props: BookmarkRowProps) {
  const { bookmark, divided, busy, menuReady, moreRef, onPlay, onMore } = props;
  const styles = useStyles();
  const { theme } = useTheme();
  const { name, flag } = bookmark;
  const at = flagTimeLabel(flag.offset_ms);
  return (
    <View style={[styles.row, divided && styles.divided]}>
      <Pressable
        role="button"
        aria-label={t('bookmarks.play_from', { at, name })}
        hitSlop={8}
        onPress={onPlay}
        style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
      >
        <View aria-hidden style={styles.triangle} />
        <Text style={styles.at}>{at}</Text>
      </Pressable>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {busy ? (
        <Spinner size="small" color={theme.STATE_DETAIL} style={styles.more} />
      ) : (
        <Pressable
          ref={moreRef}
          role="button"
          aria-label={t('bookmarks.more_options', { name })}
          disabled={!menuReady}
          onPress={onMore}
          style={({ pressed }) => [styles.more, pressed && styles.pressed]}
        >
          <Glyph name="more-horizontal" size={18} color={theme.STATE_DETAIL} />
        </Pressable>
      )}
    </View>
  );
}

const useStyles = createThemedStyles((theme, scheme) =>
  StyleSheet.create({
    row: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 12 },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.ROW_DIVIDER },
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      height: 28,
      paddingHorizontal: 10,
      borderRadius: 14,
      backgroundColor: iconTileFill(theme.RECORD_CORAL, theme, scheme),
    },
    triangle: {
      borderTopWidth: 5,
      borderBottomWidth: 5,
      borderLeftWidth: 8,
      borderTopColor: 'transparent',
      borderBottomColor: 'transparent',
      borderLeftColor: theme.RECORD_CORAL,
    },
    at: { fontSize: 13, fontWeight: '700', color: theme.RECORD_CORAL, fontVariant: ['tabular-nums'] },
    name: { flex: 1, fontSize: 15, color: theme.TEXT_PRIMARY },
    more: { width: 44, height: 44, marginRight: -10, alignItems: 'center', justifyContent: 'center' },
    pressed: { opacity: 0.6 },
  }),
);
