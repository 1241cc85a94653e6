import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import { MAP_COLOURS } from '@/lib/study/map/mapColours';
import { MAP_CONTROL } from '@/lib/study/map/mapView';
import type { Scheme } from '@/lib/theme/scheme';

interface SheetTopProps {
  scheme: Scheme;
  onClose: () => void;
  /** Beside the Close button. */
  children: ReactNode;
}

/** The first row of a sheet over the map. */
export function SheetTop({ scheme, onClose, children }: SheetTopProps) {
  const { quiet, controlInk } = MAP_COLOURS[scheme];
  return (
    <View style={styles.top}>
      <View style={styles.words}>{children}</View>
      <Pressable
        role="button"
        aria-label={t('map.close')}
        onPress={onClose}
        style={({ pressed }) => [styles.close, { backgroundColor: quiet }, pressed && styles.pressed]}
      >
        <Glyph name="x" size={20} color={controlInk} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  words: { flex: 1, minHeight: MAP_CONTROL, justifyContent: 'center', alignItems: 'flex-start', gap: 8 },
  close: {
    width: MAP_CONTROL,
    height: MAP_CONTROL,
    borderRadius: MAP_CONTROL / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.7 },
});
