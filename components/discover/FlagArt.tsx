import { StyleSheet, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import type { ArtInks } from '@/lib/discover/artInks';
import { ArtText } from './ArtText';
import { Ping } from './Ping';

/** Where the flags stand in the recorded lesson, in percent of its length. */
const FLAGS = [22, 58, 84] as const;
const PLAYED = 86;
const RECORDED = '24:16';

/** A lesson that is being recorded, with flags where something mattered. */
export function FlagArt({ inks }: { inks: ArtInks }) {
  const { card, fill, ink, shadow, accent, accentInk, accentSoft } = inks;
  const caption = t('discover.art.flag_at', { time: '24:10', note: t('discover.art.flag_note') });
  return (
    <View style={styles.middle}>
      <View style={[styles.card, { backgroundColor: card, boxShadow: `0px 6px 20px ${shadow}` }]}>
        <ArtText style={[styles.label, { color: accentInk }]}>{t('chatrec.bar_recording')}</ArtText>
        <ArtText style={[styles.clock, { color: ink }]}>{RECORDED}</ArtText>
        <View style={styles.controls}>
          <View style={[styles.round, { backgroundColor: accent }]}>
            <Ping color={accent} radius={22} />
            <Glyph name="flag" size={19} color="#fff" />
            <View style={styles.badge}>
              <ArtText style={styles.badgeText}>{FLAGS.length}</ArtText>
            </View>
          </View>
          <View style={[styles.stop, { borderColor: accent }]}>
            <View style={[styles.stopSquare, { backgroundColor: accent }]} />
          </View>
          <View style={[styles.round, styles.pause, { backgroundColor: fill }]}>
            <View style={[styles.pauseBar, { backgroundColor: ink }]} />
            <View style={[styles.pauseBar, { backgroundColor: ink }]} />
          </View>
        </View>
        <View style={[styles.track, { backgroundColor: fill }]}>
          <View style={[styles.played, { backgroundColor: accentInk }]} />
          {FLAGS.map((place) => (
            <View key={place} style={[styles.mark, { left: `${place}%`, backgroundColor: accent }]} />
          ))}
        </View>
        <View style={[styles.caption, { backgroundColor: accentSoft }]}>
          <ArtText fit style={[styles.captionText, { color: accentInk }]}>
            {caption}
          </ArtText>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  card: {
    width: '82%',
    maxWidth: 320,
    alignItems: 'center',
    paddingHorizontal: 18,
    paddingVertical: 14,
    borderRadius: 24,
  },
  label: { fontSize: 12, fontWeight: '700' },
  clock: { fontSize: 36, lineHeight: 42, fontWeight: '700', fontVariant: ['tabular-nums'] },
  controls: { flexDirection: 'row', alignItems: 'center', gap: 22, marginTop: 6 },
  round: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    top: -3,
    right: -3,
    width: 17,
    height: 17,
    borderRadius: 8.5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#1B1930',
  },
  badgeText: { fontSize: 10, lineHeight: 13, fontWeight: '700', color: '#fff' },
  stop: {
    width: 54,
    height: 54,
    borderRadius: 27,
    borderWidth: 3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  stopSquare: { width: 20, height: 20, borderRadius: 6 },
  pause: { flexDirection: 'row', gap: 5 },
  pauseBar: { width: 4, height: 15, borderRadius: 2 },
  track: { width: '100%', height: 4, borderRadius: 2, marginTop: 16 },
  played: { width: `${PLAYED}%`, height: 4, borderRadius: 2, opacity: 0.45 },
  mark: { position: 'absolute', top: -4, width: 4, height: 12, marginLeft: -2, borderRadius: 2 },
  caption: { maxWidth: '100%', marginTop: 12, paddingHorizontal: 12, paddingVertical: 5, borderRadius: 12 },
  captionText: { fontSize: 12, fontWeight: '600' },
});
