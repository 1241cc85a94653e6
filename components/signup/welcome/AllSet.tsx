import { LinearGradient } from 'expo-linear-gradient';
import { useLocalSearchParams, useRouter } from 'expo-router';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { foldersMadeLine, idsFromAllSetParam, ONBOARDING_PRESETS } from '@/lib/signup/presets';
import { enterLaunchRoute } from '@/lib/start/launch';
import { gradFor } from '@/lib/theme/subjectGradients';
import { accountColumn } from '../accountColumn';
import { createAuthStyles } from '../authStyles';
import { AuthBackground } from '../look/AuthBackground';
import { AuthButton } from '../look/AuthButton';
import { AuthGlow } from '../look/AuthGlow';
import { AuthLogo } from '../look/AuthLogo';
import { usePhoneLook } from '../usePhoneLook';

/** Shows the folders that getting started has made, and leads into the library. */
export function AllSet() {
  usePhoneLook();
  const styles = useStyles();
  const insets = useSafeAreaInsets();
  const router = useRouter();
  const ids = idsFromAllSetParam(useLocalSearchParams<{ subjects?: string | string[] }>().subjects);
  return (
    <AuthBackground>
      <ScrollView
        contentContainerStyle={[
          styles.page,
          { paddingTop: insets.top + 16, paddingBottom: insets.bottom + 16 },
        ]}
      >
        <AuthGlow size={360} centerY={insets.top + 220} />
        <View style={styles.middle}>
          <AuthLogo size={96} radius={28} />
          <Text role="heading" style={styles.title}>
            {t('allset.title')}
          </Text>
          <Text style={styles.words}>{`${foldersMadeLine(ids.length)} ${t('allset.next')}`}</Text>
          <View style={styles.chips}>
            {ONBOARDING_PRESETS.filter(({ id }) => ids.includes(id)).map(({ id, key, hue }) => (
              <LinearGradient
                key={id}
                colors={gradFor(hue, 'light')}
                start={{ x: 0, y: 0 }}
                end={{ x: 1, y: 1 }}
                style={styles.chip}
              >
                <Text style={styles.chipText}>{t(key)}</Text>
              </LinearGradient>
            ))}
          </View>
        </View>
        <AuthButton
          label={t('allset.open')}
          variant="primary"
          onPress={() => enterLaunchRoute(router, '/library')}
        />
      </ScrollView>
    </AuthBackground>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({
    page: { ...accountColumn, flexGrow: 1 },
    middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 18, paddingBottom: 24 },
    title: {
      marginTop: 6,
      marginBottom: -4,
      // The accent of "È" and the tail of "p" reach beyond a line that is this tight, and phones cut a text at its edge.
      paddingVertical: 4,
      fontSize: 44,
      lineHeight: 48,
      fontWeight: '700',
      letterSpacing: -1.4,
      textAlign: 'center',
      color: palette.TEXT_PRIMARY,
    },
    words: { fontSize: 17, lineHeight: 25, textAlign: 'center', color: palette.MODAL_SUBTEXT },
    chips: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
    chip: { paddingHorizontal: 14, paddingVertical: 8, borderRadius: 999 },
    chipText: { fontSize: 14, fontWeight: '600', color: '#fff' },
  }),
);
