import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { addFirstSubjects } from '@/lib/signup/firstSubjects';
import { allSetParam, canFinishSetup, ONBOARDING_PRESETS, PRESET_IDS } from '@/lib/signup/presets';
import { decideGetStartedRoute, enterLaunchRoute } from '@/lib/start/launch';
import { accountColumn } from '../accountColumn';
import { createAuthStyles } from '../authStyles';
import { AuthBackground } from '../look/AuthBackground';
import { AuthButton } from '../look/AuthButton';
import { AuthLogo } from '../look/AuthLogo';
import { usePhoneLook } from '../usePhoneLook';
import { useStillOpen } from '../useStillOpen';
import { SubjectTile } from './SubjectTile';
import { useFirstPicks } from './useFirstPicks';

type OnboardingBusy = 'finish' | 'skip' | null;

/** The last step of getting started: a new student ticks what they study, and finds a folder for each. */
export function OnboardingSubjects() {
  usePhoneLook();
  const styles = useStyles();
  const insets = useSafeAreaInsets();
  const router = useRouter();
  const isOpen = useStillOpen();
  const { picks, toggle, sync } = useFirstPicks();
  const [busy, setBusy] = useState<OnboardingBusy>(null);
  const [notice, setNotice] = useState<string | null>(null);

  async function store(action: OnboardingBusy, ids: readonly string[], goOn: () => void) {
    setBusy(action);
    const { path } = await decideGetStartedRoute();
    if (path === '/sign-up') {
      setNotice(t('onboarding.no_account'));
      router.push(path);
    } else {
      try {
        await addFirstSubjects(ids, sync.current);
        if (isOpen()) goOn();
      } catch {
        setNotice(t('library.save_failed'));
      }
    }
    setBusy(null);
  }

  const finish = () => {
    const presets = picks.filter((id) => PRESET_IDS.has(id));
    return store('finish', presets, () =>
      router.replace({ pathname: '/all-set', params: { subjects: allSetParam(presets) } }),
    );
  };
  const skip = () => store('skip', [...PRESET_IDS], () => enterLaunchRoute(router, '/library'));

  return (
    <AuthBackground>
      <ScrollView contentContainerStyle={[styles.page, { paddingTop: insets.top + 24 }]}>
        <View style={styles.step}>
          <AuthLogo size={28} radius={9} />
          <Text style={styles.stepText}>{t('onboarding.step')}</Text>
        </View>
        <View style={styles.words}>
          <Text role="heading" style={styles.title}>
            {t('onboarding.title')}
          </Text>
          <Text style={styles.subtitle}>{t('onboarding.subtitle')}</Text>
        </View>
        <View style={styles.grid}>
          {ONBOARDING_PRESETS.map((preset) => (
            <SubjectTile
              key={preset.id}
              preset={preset}
              picked={picks.includes(preset.id)}
              onToggle={() => toggle(preset.id)}
            />
          ))}
        </View>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: insets.bottom + 8 }]}>
        <View style={styles.actions}>
          {notice && (
            <Text role="alert" accessibilityLiveRegion="assertive" style={styles.notice}>
              {notice}
            </Text>
          )}
          <AuthButton
            label={t('onboarding.finish')}
            variant="primary"
            disabled={!canFinishSetup(picks) || busy !== null}
            busy={busy === 'finish'}
            onPress={finish}
          />
          <Pressable
            role="button"
            aria-disabled={busy !== null}
            disabled={busy !== null}
            onPress={skip}
            style={styles.skip}
          >
            <Text style={styles.skipText}>{t('onboarding.skip')}</Text>
          </Pressable>
        </View>
      </View>
    </AuthBackground>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({
    page: { ...accountColumn, gap: 20, paddingBottom: 24 },
    step: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    stepText: { fontSize: 13, fontWeight: '600', color: palette.ACCENT_INK },
    words: { gap: 8 },
    title: {
      fontSize: 32,
      lineHeight: 38,
      fontWeight: '700',
      letterSpacing: -0.8,
      color: palette.TEXT_PRIMARY,
    },
    subtitle: { fontSize: 16, lineHeight: 23, color: palette.MODAL_SUBTEXT },
    grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    footer: { borderTopWidth: 1, borderColor: palette.GLASS_A85 },
    actions: { ...accountColumn, gap: 6, paddingTop: 12 },
    notice: { fontSize: 14, lineHeight: 20, color: palette.CHAT_ERROR_TEXT },
    skip: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    skipText: { fontSize: 15, fontWeight: '500', color: palette.ACCENT_INK },
  }),
);
