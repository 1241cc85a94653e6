import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, GlobalBackground } from '@/components/theme/ThemeProvider';
import { type CatalogueKey, t } from '@/i18n';
import type { HubPage } from '@/lib/library/hub';
import { useSidebarLayout } from '../useSidebarLayout';
import { backOrHome } from './backOrHome';
import { useHubHeaderStyles } from './hubHeaderStyles';
import { LibraryBackPill } from './LibraryBackPill';
import { useHubPage } from './useHubPage';

/** Stands where a page of the hub will be, and says so. */
export function ComingPage({ page, title }: { page: HubPage; title: CatalogueKey }) {
  const { showBack } = useHubPage(page);
  const { pad, insets } = useSidebarLayout();
  const router = useRouter();
  const header = useHubHeaderStyles();
  const styles = useStyles();
  return (
    <GlobalBackground>
      <View style={[styles.page, { paddingTop: insets.top, paddingLeft: pad }]}>
        <View style={header.header}>
          {showBack && <LibraryBackPill onPress={() => backOrHome(router)} />}
          <Text role="heading" style={header.title}>
            {t(title)}
          </Text>
        </View>
        <Text style={styles.line}>{t('common.coming_soon')}</Text>
      </View>
    </GlobalBackground>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    page: { flex: 1 },
    line: { paddingHorizontal: 20, fontSize: 16, color: theme.TEXT_SECONDARY },
  }),
);
