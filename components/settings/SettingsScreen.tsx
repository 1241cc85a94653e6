import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TopFadeMask } from '@/components/controls/TopFadeMask';
import { useStore } from '@/components/controls/useStore';
import { useLanguage } from '@/components/start/LanguageProvider';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { useSessionCheck } from '@/components/start/useSessionCheck';
import { useEasyReadingPrefs } from '@/components/theme/easyReading';
import { createThemedStyles, GlobalBackground } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { READING_MAX_WIDTH } from '@/lib/layout/readingColumn';
import { accessRowValue } from '@/lib/settings/accessTab';
import { askForDeletion, deletionRuns, leaveBySigningOut } from '@/lib/settings/askToLeave';
import { openDocument, privacyUrl, termsUrl } from '@/lib/settings/legalPages';
import { readVoiceKind } from '@/lib/settings/readAloudChoice';
import { settingsColours } from '@/lib/settings/settingsLook';
import { enterLaunchRoute } from '@/lib/start/launch';
import { appVersion } from '@/platform/build';
import { AccountCard } from './AccountCard';
import { LanguageSheet, languageName } from './LanguageSheet';
import { SettingsHeader } from './SettingsHeader';
import { SettingsDivider, SettingsRow, useSettingsCardStyles } from './SettingsRow';
import { SettingsTiles } from './SettingsTiles';
import { ThemeChoice } from './ThemeChoice';
import { useAccountFigures } from './useAccountFigures';

const VERSION = ['Quolo', appVersion()].filter(Boolean).join(' ');

export function SettingsScreen() {
  useSessionCheck();
  const insets = useSafeAreaInsets();
  const styles = useStyles();
  const figures = useAccountFigures();
  const [choosingLanguage, chooseLanguage] = useState(false);
  return (
    <GlobalBackground>
      <SettingsHeader title={t('settings.title')} />
      <TopFadeMask height={18}>
        <ScrollView
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.column, { paddingBottom: insets.bottom + 24 }]}
        >
          <AccountCard {...figures} />
          <SettingsTiles />
          <Text role="heading" style={styles.section}>
            {t('settings.appearance')}
          </Text>
          <AppearanceCard onLanguage={() => chooseLanguage(true)} />
          <SessionCard />
          <View style={styles.links}>
            <LegalLink label={t('settings.privacy')} address={privacyUrl} />
            <LegalLink label={t('settings.terms_of_use')} address={termsUrl} />
          </View>
          <Text style={styles.version}>{VERSION}</Text>
        </ScrollView>
      </TopFadeMask>
      <LanguageSheet open={choosingLanguage} onClose={() => chooseLanguage(false)} />
    </GlobalBackground>
  );
}

function AppearanceCard({ onLanguage }: { onLanguage: () => void }) {
  const openScreen = useOpenScreen();
  const { choice } = useLanguage();
  const { on } = useEasyReadingPrefs();
  const voice = useStore(readVoiceKind);
  return (
    <View style={useSettingsCardStyles().card}>
      <ThemeChoice />
      <SettingsDivider />
      <SettingsRow
        glyph="globe"
        label={t('settings.language')}
        value={languageName(choice)}
        onPress={onLanguage}
      />
      <SettingsDivider />
      <SettingsRow
        glyph="book-open"
        label={t('access.title')}
        value={accessRowValue(on, voice)}
        onPress={() => openScreen('/easy-reading')}
      />
      <SettingsDivider />
      <SettingsRow glyph="plug" label={t('settings.connectors')} onPress={() => openScreen('/connectors')} />
      <SettingsDivider />
      <SettingsRow
        glyph="sparkles"
        label={t('discover.settings_row')}
        onPress={() => openScreen('/discover')}
      />
    </View>
  );
}

function SessionCard() {
  const router = useRouter();
  const deleting = useStore(deletionRuns);
  const showWelcome = () => enterLaunchRoute(router, '/welcome');
  return (
    <View style={[useSettingsCardStyles().card, useStyles().session]}>
      <SettingsRow
        glyph="log-out"
        label={t('settings.log_out')}
        kind="acts"
        onPress={() => void leaveBySigningOut(showWelcome)}
      />
      <SettingsDivider />
      <SettingsRow
        glyph="trash-2"
        label={t('settings.delete_account')}
        kind="destroys"
        disabled={deleting}
        onPress={() => askForDeletion(showWelcome)}
      />
    </View>
  );
}

function LegalLink({ label, address }: { label: string; address: () => string }) {
  const styles = useStyles();
  return (
    <Pressable role="link" onPress={() => void openDocument(address())} style={styles.link}>
      <Text style={styles.linkText}>{label}</Text>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme, scheme) => {
  const colours = settingsColours(theme, scheme);
  return StyleSheet.create({
    column: {
      width: '100%',
      maxWidth: READING_MAX_WIDTH,
      alignSelf: 'center',
      paddingHorizontal: 20,
      paddingTop: 16,
    },
    section: { marginTop: 26, marginBottom: 10, fontSize: 18, fontWeight: '700', color: colours.text },
    session: { marginTop: 18 },
    links: { marginTop: 14, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 24 },
    link: { minHeight: 44, justifyContent: 'center' },
    linkText: { fontSize: 14, fontWeight: '500', color: colours.link },
    version: { marginTop: 4, fontSize: 12, textAlign: 'center', color: colours.version },
  });
});
