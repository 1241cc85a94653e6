import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createThemedStyles, GlobalBackground } from '@/components/theme/ThemeProvider';
import { type CatalogueKey, t } from '@/i18n';
import { enterLaunchRoute } from '@/lib/start/launch';
import { splash } from '@/platform/splash';

/** Stands where a screen will be, says so, and leads back. */
export function ComingScreen({ title }: { title: CatalogueKey }) {
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const styles = useStyles();
  useEffect(() => splash.hide(), []); // for a run that a link begins here
  const back = () => (router.canGoBack() ? router.back() : enterLaunchRoute(router, '/'));
  return (
    <GlobalBackground>
      <View style={[styles.page, { paddingTop: insets.top + 24, paddingBottom: insets.bottom + 24 }]}>
        <Text role="heading" style={styles.title}>
          {t(title)}
        </Text>
        <Text style={styles.line}>{t('common.coming_soon')}</Text>
        <Pressable role="button" onPress={back} style={styles.button}>
          <Text style={styles.buttonText}>{t('common.go_back')}</Text>
        </Pressable>
      </View>
    </GlobalBackground>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, paddingHorizontal: 24 },
    title: { fontSize: 26, fontWeight: '700', color: theme.TEXT_PRIMARY, textAlign: 'center' },
    line: { fontSize: 16, color: theme.TEXT_SECONDARY },
    button: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 20, marginTop: 12 },
    buttonText: { fontSize: 16, fontWeight: '600', color: theme.ACCENT },
  }),
);
