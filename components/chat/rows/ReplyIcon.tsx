import type { Ref } from 'react';
import { Pressable, StyleSheet, type View } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';

/** The touch area of an action under an answer, and its glyph, in points. */
export const REPLY_ICON_TAP = 44;
export const REPLY_ICON_GLYPH = 16;
/** Brings the first glyph of the row to the edge of the text. */
export const REPLY_ICON_INDENT = (REPLY_ICON_GLYPH - REPLY_ICON_TAP) / 2;

interface ReplyIconProps {
  ref?: Ref<View>;
  glyph: GlyphName;
  label: string;
  onPress: () => void;
}

/** One of the quiet actions under an answer. */
export function ReplyIcon({ ref, glyph, label, onPress }: ReplyIconProps) {
  const { theme } = useTheme();
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.icon, pressed && styles.pressed]}
    >
      <Glyph name={glyph} size={REPLY_ICON_GLYPH} color={theme.INK_DIM} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  icon: {
    width: REPLY_ICON_TAP,
    height: REPLY_ICON_TAP,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.6 },
});

/** For a button of another kind in the same row. */
export const REPLY_ICON_STYLE = styles.icon;
