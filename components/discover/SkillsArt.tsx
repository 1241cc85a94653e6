import { StyleSheet, View } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import type { ArtInks } from '@/lib/discover/artInks';
import { ArtText } from './ArtText';
import { Ping } from './Ping';

/** Ways in which the tutor can help, and the message bar that changes them. */
export function SkillsArt({ inks }: { inks: ArtInks }) {
  const { card, fill, ink, soft, shadow, accent } = inks;
  return (
    <View style={styles.rows}>
      <SkillRow
        inks={inks}
        icon="question-bubble"
        name={t('skills.socratic')}
        description={t('discover.art.socratic_desc')}
      />
      <SkillRow
        inks={inks}
        chosen
        icon="board"
        name={t('skills.oral_exam')}
        description={t('discover.art.oral_desc')}
      />
      <SkillRow
        inks={inks}
        icon="clipboard-check"
        name={t('skills.homework_check')}
        description={t('discover.art.homework_desc')}
      />
      <View style={[styles.bar, { backgroundColor: card, boxShadow: `0px 4px 14px ${shadow}` }]}>
        <View style={[styles.modes, { backgroundColor: fill }]}>
          <View style={[styles.mode, { backgroundColor: card }]}>
            <ArtText style={[styles.modeName, { color: ink }]}>{t('composer.mode.fast')}</ArtText>
          </View>
          <View style={styles.mode}>
            <ArtText style={[styles.modeName, { color: soft }]}>{t('composer.mode.expert')}</ArtText>
          </View>
        </View>
        <View style={[styles.hexagon, { backgroundColor: accent }]}>
          <Ping color={accent} radius={18} />
          <Glyph name="hexagon" size={19} color="#fff" />
        </View>
      </View>
    </View>
  );
}

interface SkillRowProps {
  inks: ArtInks;
  chosen?: boolean;
  icon: GlyphName;
  name: string;
  description: string;
}

export function SkillRow({ inks, chosen = false, icon, name, description }: SkillRowProps) {
  const { card, fill, ink, soft, accent, accentInk, accentSoft } = inks;
  const look = chosen
    ? { backgroundColor: accentSoft, borderColor: accent }
    : { backgroundColor: card, borderColor: 'transparent' };
  return (
    <View style={[styles.skill, look]}>
      <View style={[styles.icon, { backgroundColor: chosen ? card : fill }]}>
        <Glyph name={icon} size={16} color={chosen ? accentInk : ink} />
      </View>
      <View style={styles.words}>
        <ArtText style={[styles.name, { color: ink }]}>{name}</ArtText>
        <ArtText style={[styles.description, { color: soft }]}>{description}</ArtText>
      </View>
      {chosen && <Glyph name="check" size={17} color={accent} />}
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { flex: 1, justifyContent: 'center', gap: 6, paddingHorizontal: 12 },
  skill: {
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 9,
    borderRadius: 14,
    borderWidth: 1.5,
  },
  icon: { width: 28, height: 28, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1 },
  name: { fontSize: 13.5, fontWeight: '700' },
  description: { fontSize: 11.5 },
  bar: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 4,
    paddingLeft: 8,
    paddingRight: 6,
    borderRadius: 24,
  },
  modes: { flexDirection: 'row', padding: 2, borderRadius: 16 },
  mode: { height: 28, justifyContent: 'center', paddingHorizontal: 13, borderRadius: 14 },
  modeName: { fontSize: 12.5, fontWeight: '600' },
  hexagon: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
});
