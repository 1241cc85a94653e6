import { StyleSheet, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import type { ArtInks } from '@/lib/discover/artInks';
import { ArtText } from './ArtText';
import { Ping } from './Ping';

/** The head of a chat, and the notebook that its graduation cap opens. */
export function NotebookArt({ inks }: { inks: ArtInks }) {
  const { card, ink, accent } = inks;
  return (
    <>
      <View style={styles.top}>
        <View style={[styles.round, { backgroundColor: card }]}>
          <Glyph name="chevron-left" size={18} color={ink} />
        </View>
        <View style={[styles.subject, { backgroundColor: card }]}>
          <View style={styles.subjectColour} />
          <ArtText style={[styles.subjectName, { color: ink }]}>{t('discover.art.subject')}</ArtText>
          <Glyph name="chevron-down" size={14} color={ink} />
        </View>
        <View style={[styles.round, { backgroundColor: accent }]}>
          <Ping color={accent} radius={18} />
          <Glyph name="graduation-cap" size={20} color="#fff" />
        </View>
      </View>
      <Notebook inks={inks} />
    </>
  );
}

function Notebook({ inks: { card, fill, ink, soft, shadow, accent, accentInk } }: { inks: ArtInks }) {
  const tabs = [
    { name: t('hub.tab_chats'), count: 3 },
    { name: t('hub.tab_materials'), count: 2 },
    { name: t('hub.tab_practice'), count: 1 },
  ];
  return (
    <View style={[styles.sheet, { backgroundColor: card, boxShadow: `0px -4px 18px ${shadow}` }]}>
      <ArtText style={[styles.kicker, { color: accentInk }]}>{t('hub.title').toUpperCase()}</ArtText>
      <ArtText style={[styles.topic, { color: ink }]}>{t('discover.art.topic')}</ArtText>
      <View style={[styles.tabs, { backgroundColor: fill }]}>
        {tabs.map(({ name, count }, index) => (
          <View key={name} style={[styles.tab, index === 0 && { backgroundColor: card }]}>
            <ArtText style={[styles.tabName, { color: index === 0 ? ink : soft }]}>
              {t('discover.art.tab', { name, count })}
            </ArtText>
          </View>
        ))}
      </View>
      <View style={[styles.newChat, { backgroundColor: accent }]}>
        <View style={styles.plus}>
          <Glyph name="plus" size={18} color="#fff" />
        </View>
        <View style={styles.words}>
          <ArtText style={styles.newChatTitle}>{t('notebook.new_chat')}</ArtText>
          <ArtText style={styles.newChatLine}>{t('discover.art.materials_come')}</ArtText>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', padding: 12 },
  round: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  subject: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 12,
    borderRadius: 17,
  },
  subjectColour: { width: 12, height: 12, borderRadius: 4, backgroundColor: '#FF7AB6' },
  subjectName: { fontSize: 14, fontWeight: '600' },
  sheet: {
    flex: 1,
    paddingHorizontal: 16,
    paddingTop: 12,
    borderTopLeftRadius: 22,
    borderTopRightRadius: 22,
  },
  kicker: { fontSize: 10.5, fontWeight: '700', letterSpacing: 1 },
  topic: { marginTop: 1, fontSize: 18, fontWeight: '700' },
  tabs: { flexDirection: 'row', marginTop: 8, padding: 2, borderRadius: 10 },
  tab: { flex: 1, height: 28, alignItems: 'center', justifyContent: 'center', borderRadius: 8 },
  tabName: { fontSize: 12, fontWeight: '600' },
  newChat: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 9,
    paddingHorizontal: 10,
    height: 50,
    borderRadius: 15,
  },
  plus: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.22)',
  },
  words: { flex: 1 },
  newChatTitle: { fontSize: 14, fontWeight: '700', color: '#fff' },
  newChatLine: { fontSize: 11.5, color: '#fff' },
});
