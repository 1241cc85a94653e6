import { StyleSheet, View } from 'react-native';
import { ConnectorTile } from '@/components/connectors/page/ConnectorTile';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import type { ArtInks } from '@/lib/discover/artInks';
import { connectorArtCount, connectorArtTiles, type StoryFacts } from '@/lib/discover/stories';
import { ArtText } from './ArtText';
import { Ping } from './Ping';

/** Apps that are connected, and a question that only a connected calendar can answer. */
export function ConnectorsArt({ inks, facts }: { inks: ArtInks; facts: StoryFacts }) {
  const { card, fill, ink, soft, shadow, accent, accentInk } = inks;
  const raised = { backgroundColor: card, boxShadow: `0px 4px 14px ${shadow}` };
  return (
    <View style={styles.rows}>
      <View style={[styles.card, styles.apps, raised]}>
        <View style={styles.tiles}>
          {connectorArtTiles(facts).map((id) => (
            <ConnectorTile key={id} id={id} size={30} />
          ))}
        </View>
        <ArtText style={[styles.count, { color: soft }]}>
          {t('connectors.hero.connected', { count: connectorArtCount(facts) })}
        </ArtText>
      </View>
      <View style={[styles.card, raised]}>
        <View style={[styles.question, { backgroundColor: fill }]}>
          <ArtText style={[styles.ask, { color: ink }]}>{t('discover.art.ask')}</ArtText>
        </View>
        <ArtText fit style={[styles.answer, { color: soft }]}>
          {t('discover.art.answer')}
        </ArtText>
      </View>
      <View style={[styles.chip, { borderColor: accent, backgroundColor: card }]}>
        <Ping color={accent} radius={17} spread={12} />
        <Glyph name="plug" size={15} color={accentInk} />
        <ArtText style={[styles.chipName, { color: accentInk }]}>{t('composer.chip.connectors')}</ArtText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { flex: 1, justifyContent: 'center', gap: 11, paddingHorizontal: 14 },
  card: { paddingHorizontal: 14, paddingVertical: 11, borderRadius: 18 },
  apps: { gap: 7 },
  tiles: { flexDirection: 'row', gap: 9 },
  count: { fontSize: 12, fontWeight: '500' },
  question: { alignSelf: 'flex-end', paddingHorizontal: 12, paddingVertical: 6, borderRadius: 14 },
  ask: { fontSize: 13, fontWeight: '500' },
  answer: { marginTop: 7, fontSize: 13 },
  chip: {
    alignSelf: 'flex-start',
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 13,
    borderRadius: 17,
    borderWidth: 1.5,
  },
  chipName: { fontSize: 13, fontWeight: '600' },
});
