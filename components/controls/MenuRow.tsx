import type { ReactNode, Ref } from 'react';
import { type LayoutChangeEvent, Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import type { MenuRowVariant } from '@/lib/layout/menuPlacement';
import { iconTileFill } from '@/lib/theme/iconTiles';
import { Glyph, type GlyphName } from './Glyph';

export interface AnchoredMenuItem {
  /** Also the row's identity: no two rows of one menu have the same. */
  label: string;
  icon: GlyphName;
  /** Takes the icon's place in compact rows. */
  mci?: GlyphName;
  /** A second line, in wide rows and cards. */
  sublabel?: string;
  hint?: string;
  /** Looks unavailable, but answers a press, for instance by saying why. */
  dim?: boolean;
  selected?: boolean;
  destructive?: boolean;
  /** #RRGGBB of a card's glyph. */
  tint?: string;
  /** Takes the place of the glyph in compact rows and cards: a connector's logo, for instance. */
  tile?: ReactNode;
  /** Begins a new section. */
  section?: boolean;
}

interface MenuRowProps {
  ref?: Ref<View>;
  item: AnchoredMenuItem;
  variant: MenuRowVariant;
  onPress: () => void;
  onLayout: (event: LayoutChangeEvent) => void;
}

export function MenuRow({ ref, item, variant, onPress, onLayout }: MenuRowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { label, sublabel, hint, dim, selected, destructive } = item;
  const card = variant === 'card';
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      accessibilityHint={hint}
      aria-disabled={dim || undefined}
      aria-selected={selected || undefined}
      onPress={onPress}
      onLayout={onLayout}
      style={[styles[variant], card && selected && styles.selectedCard, dim && styles.dim]}
    >
      <RowGlyph item={item} variant={variant} />
      <View style={styles.words}>
        <Text style={[styles[`${variant}Label`], destructive && styles.destructive]}>{label}</Text>
        {variant !== 'compact' && sublabel !== undefined && (
          <Text numberOfLines={card ? undefined : 3} style={card ? styles.cardSublabel : styles.wideSublabel}>
            {sublabel}
          </Text>
        )}
      </View>
      {selected && <Glyph name="check" size={card ? 20 : 18} color={theme.ACCENT_INK} />}
    </Pressable>
  );
}

function RowGlyph({ item, variant }: Pick<MenuRowProps, 'item' | 'variant'>) {
  const styles = useStyles();
  const { theme, resolved } = useTheme();
  const { icon, mci, selected, destructive, tint, tile } = item;
  const plainInk = destructive ? theme.DELETE_RED : theme.TEXT_PRIMARY;
  if (variant === 'compact') {
    return tile ?? <Glyph name={mci ?? icon} size={mci ? 19 : 18} color={plainInk} />;
  }
  if (variant === 'wide') {
    return (
      <View style={styles.well}>
        <Glyph name={icon} size={18} color={plainInk} />
      </View>
    );
  }
  const ink = destructive ? undefined : selected ? theme.ACCENT_INK : tint;
  const fill = ink === undefined ? theme.CANCEL_FILL : iconTileFill(ink, theme, resolved);
  return tile !== undefined ? (
    <View style={styles.tile}>{tile}</View>
  ) : (
    <View style={[styles.tile, { backgroundColor: fill }]}>
      <Glyph name={icon} size={20} color={ink ?? plainInk} />
    </View>
  );
}

const useStyles = createThemedStyles((theme) => {
  const row = { flexDirection: 'row', alignItems: 'center', gap: 12 } as const;
  return StyleSheet.create({
    compact: { ...row, paddingVertical: 13, paddingHorizontal: 16 },
    wide: { ...row, minHeight: 56, paddingVertical: 8, paddingHorizontal: 14 },
    card: { ...row, minHeight: 60, padding: 10, borderRadius: 16 },
    selectedCard: { backgroundColor: theme.ACCENT_SOFT },
    dim: { opacity: 0.45 },
    words: { flex: 1 },
    compactLabel: { fontSize: 16, fontWeight: '500', color: theme.TEXT_PRIMARY },
    wideLabel: { fontSize: 17, fontWeight: '500', color: theme.TEXT_PRIMARY },
    cardLabel: { fontSize: 17, fontWeight: '600', color: theme.TEXT_PRIMARY },
    destructive: { color: theme.DELETE_RED },
    wideSublabel: { fontSize: 13, color: theme.MODAL_SUBTEXT },
    cardSublabel: { fontSize: 14, lineHeight: 19, color: theme.MODAL_SUBTEXT },
    well: {
      width: 40,
      height: 40,
      borderRadius: 20,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.CANCEL_FILL,
    },
    tile: { width: 40, height: 40, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  });
});
