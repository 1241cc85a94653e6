import { LinearGradient } from 'expo-linear-gradient';
import { useRouter } from 'expo-router';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Glyph } from '@/components/controls/Glyph';
import { useStore } from '@/components/controls/useStore';
import { StatusBarVeil } from '@/components/layout/StatusBarVeil';
import { backOrHome } from '@/components/library/hub/backOrHome';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { READING_MAX_WIDTH } from '@/lib/layout/readingColumn';
import { ACCESS_COLOURS } from '@/lib/settings/accessLook';
import { ACCESS_TABS, type AccessTab, accessTabStore } from '@/lib/settings/accessTab';
import { useAccessColours } from './accessStyles';
import { ListeningTab } from './ListeningTab';
import { ReadingTab } from './ReadingTab';

/** How study text looks and sounds. Every choice is in force at once, here and everywhere else. */
export function EasyReadingScreen() {
  useLanguageUpdates();
  const insets = useSafeAreaInsets();
  const styles = useStyles();
  const { top, bottom } = useAccessColours();
  const tab = useStore(accessTabStore);
  return (
    <LinearGradient colors={[top, bottom]} style={styles.page}>
      <ScrollView
        contentContainerStyle={[
          styles.column,
          { paddingTop: insets.top + 8, paddingBottom: insets.bottom + 32 },
        ]}
      >
        <Header />
        <Tabs open={tab} />
        {tab === 'reading' ? <ReadingTab /> : <ListeningTab />}
      </ScrollView>
      <StatusBarVeil color={top} height={insets.top} />
    </LinearGradient>
  );
}

function Header() {
  const router = useRouter();
  const styles = useStyles();
  const { ink } = useAccessColours();
  return (
    <View style={styles.header}>
      <Pressable
        role="button"
        aria-label={t('common.back')}
        onPress={() => backOrHome(router)}
        style={({ pressed }) => [styles.back, pressed && styles.pressed]}
      >
        <Glyph name="chevron-left" size={22} color={ink} />
      </Pressable>
      <Text role="heading" style={styles.title}>
        {t('access.title')}
      </Text>
    </View>
  );
}

const TAB_LOOKS = {
  reading: { glyph: 'type', label: 'access.tab_reading' },
  listening: { glyph: 'volume-2', label: 'access.tab_listening' },
} as const;

function Tabs({ open }: { open: AccessTab }) {
  const styles = useStyles();
  const { segmentInk } = useAccessColours();
  return (
    <View role="tablist" aria-label={t('access.tabs')} style={styles.tabs}>
      {ACCESS_TABS.map((tab) => {
        const { glyph, label } = TAB_LOOKS[tab];
        const selected = tab === open;
        return (
          <Pressable
            key={tab}
            role="tab"
            aria-selected={selected}
            onPress={() => accessTabStore.set(tab)}
            style={({ pressed }) => [
              styles.tab,
              selected && styles.tabOpen,
              pressed && !selected && styles.pressed,
            ]}
          >
            <Glyph name={glyph} size={18} color={selected ? '#fff' : segmentInk} />
            <Text style={[styles.tabLabel, selected && styles.tabLabelOpen]}>{t(label)}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((_, scheme) => {
  const c = ACCESS_COLOURS[scheme];
  return StyleSheet.create({
    page: { flex: 1 },
    column: {
      width: '100%',
      maxWidth: READING_MAX_WIDTH,
      alignSelf: 'center',
      paddingHorizontal: 16,
      gap: 12,
    },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    back: {
      width: 44,
      height: 44,
      borderRadius: 22,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: c.card,
      boxShadow: `0px 2px 10px ${c.shadow}`,
    },
    pressed: { opacity: 0.6 },
    title: { flex: 1, fontSize: 24, fontWeight: '800', letterSpacing: -0.4, color: c.ink },
    tabs: { flexDirection: 'row', padding: 3, borderRadius: 16, backgroundColor: c.segment },
    tab: {
      flex: 1,
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 8,
      borderRadius: 13,
    },
    tabOpen: { backgroundColor: c.knobOn },
    tabLabel: { fontSize: 15, fontWeight: '600', color: c.segmentInk },
    tabLabelOpen: { fontWeight: '700', color: '#fff' },
  });
});
