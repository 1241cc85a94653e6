import { StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { ACCESS_COLOURS } from '@/lib/settings/accessLook';
import { easyFamily, easyFontReady } from '@/lib/settings/easyFonts';
import { backgroundSwatch, easyPalette } from '@/lib/settings/easyPalettes';
import type { EasyReadingPrefs } from '@/lib/settings/easyReading';
import { easyMetrics, spaceWords } from '@/lib/settings/easySpacing';
import { useAccessColours } from './accessStyles';

const SAMPLE_SIZE = 17;
/** The tag's colour on the warm and grey grounds of the day, where the usual one would look dirty. */
const TAG_ON_TINT = '#7A6222';

/** A sentence as study text looks with the choices made so far. */
export function ReadingPreview({ prefs }: { prefs: EasyReadingPrefs }) {
  const styles = useStyles();
  const c = useAccessColours();
  const { resolved } = useTheme();
  const { on, font, spacing, background } = prefs;
  const palette = on ? easyPalette(background, resolved) : null;
  const { wordGap, ...metrics } = easyMetrics(on ? spacing : 'normal', SAMPLE_SIZE);
  const ground = on ? backgroundSwatch(background, resolved) : c.card;
  return (
    <View style={[styles.card, { backgroundColor: ground, borderColor: palette?.line ?? c.chipLine }]}>
      <View style={styles.head}>
        <Text style={[styles.tag, palette && resolved === 'light' && { color: TAG_ON_TINT }]}>
          {t('easy.preview')}
        </Text>
        <Text style={[styles.badge, on && styles.badgeOn]}>
          {t(on ? 'access.preview_on' : 'access.preview_off')}
        </Text>
      </View>
      <Text
        style={{
          ...metrics,
          color: palette?.ink ?? c.ink,
          fontFamily: on && easyFontReady(font) ? easyFamily(font) : undefined,
        }}
      >
        {spaceWords(t('easy.preview_text'), on ? wordGap : '')}
      </Text>
    </View>
  );
}

const useStyles = createThemedStyles((_, scheme) => {
  const c = ACCESS_COLOURS[scheme];
  return StyleSheet.create({
    card: { gap: 10, padding: 16, borderRadius: 20, borderWidth: 1 },
    head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    tag: { fontSize: 11, fontWeight: '800', letterSpacing: 1.4, color: c.sub },
    badge: {
      paddingHorizontal: 9,
      paddingVertical: 3,
      borderRadius: 10,
      overflow: 'hidden',
      fontSize: 11,
      fontWeight: '800',
      letterSpacing: 0.6,
      color: c.badgeOffInk,
      backgroundColor: c.badgeOff,
    },
    badgeOn: { color: c.badgeOnInk, backgroundColor: c.badgeOn },
  });
});
