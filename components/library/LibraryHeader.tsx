import { LinearGradient } from 'expo-linear-gradient';
import { useNavigation, useRouter } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { longDate } from '@/i18n/dates';
import { presentDay } from '@/lib/controls/presentDay';
import { avatarInitial } from '@/lib/library/rowTexts';
import { useLibraryState } from './LibraryContext';
import { SearchField } from './search/SearchField';
import { useLibraryLayout } from './useSidebarLayout';

export function LibraryHeader() {
  const styles = useStyles();
  const { wide, searchWidth } = useLibraryLayout();
  const today = useStore(presentDay);
  return (
    <View style={styles.header}>
      <View style={styles.lines}>
        <Text numberOfLines={1} style={styles.date}>
          {longDate(today)}
        </Text>
        <Text role="heading" numberOfLines={1} style={[styles.title, wide && styles.wideTitle]}>
          {t('library.title')}
        </Text>
      </View>
      {!wide && <Avatar />}
      {searchWidth !== null && <SearchField width={searchWidth} />}
    </View>
  );
}

/** Leads to the settings; on wide windows the sidebar does. */
function Avatar() {
  const styles = useStyles();
  const { theme } = useTheme();
  const router = useRouter();
  const navigation = useNavigation();
  const email = useLibraryState((library) => library.accountEmail);
  return (
    <Pressable
      role="button"
      aria-label={t('settings.title')}
      onPress={() => navigation.isFocused() && router.push('/settings')}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <LinearGradient
        colors={[theme.ACCENT, theme.AVATAR_PINK]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={styles.avatar}
      >
        <Text style={styles.initial}>{avatarInitial(email)}</Text>
      </LinearGradient>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    header: { flexDirection: 'row', alignItems: 'center', gap: 16, marginBottom: 16 },
    lines: { flex: 1 },
    date: { fontSize: 14, fontWeight: '500', letterSpacing: -0.1, color: theme.TEXT_SECONDARY },
    title: {
      fontSize: 34,
      fontWeight: '700',
      lineHeight: 41,
      letterSpacing: 0.3,
      color: theme.TEXT_PRIMARY,
    },
    wideTitle: { fontWeight: '800' },
    avatar: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
    initial: { fontSize: 18, fontWeight: '700', color: '#FFFFFF' },
    pressed: { opacity: 0.7 },
  }),
);
