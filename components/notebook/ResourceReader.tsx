import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { ActivityIndicator, Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GlassBackButton } from '@/components/controls/GlassBackButton';
import { Glyph } from '@/components/controls/Glyph';
import { backOrHome } from '@/components/library/hub/backOrHome';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { createThemedStyles, GlobalBackground, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { relativeTime } from '@/i18n/dates';
import { formatStamp } from '@/lib/answer/citePlaces';
import { userMessage } from '@/lib/backend/errors';
import { getResource, type Resource } from '@/lib/backend/materials';
import { READING_MAX_WIDTH } from '@/lib/layout/readingColumn';
import { videoStill } from '@/lib/library/topicPictures';
import { metaLine } from '@/lib/notebook/metaLine';
import { type ResourcePage, readResourcePage } from '@/lib/notebook/resourcePage';
import { links, mayOpen } from '@/platform/links';

/** One material of a topic as text: a note, what a web page says, or the moments of a video. */
export function ResourceReader() {
  useLanguageUpdates();
  const router = useRouter();
  const styles = useStyles();
  const insets = useSafeAreaInsets();
  const page = readResourcePage(useLocalSearchParams<Record<string, string>>());
  const { resource, error } = useResource(page.place);
  const [notice, setNotice] = useState<string | null>(null);

  async function openLink(address: string): Promise<void> {
    setNotice(null);
    if (!mayOpen(address)) {
      setNotice(t('resource.cant_open_link'));
      return;
    }
    try {
      await links.open(address);
    } catch {
      setNotice(t('resource.open_link_failed'));
    }
  }

  return (
    <GlobalBackground>
      <View style={[styles.page, { paddingTop: insets.top }]}>
        <View style={[styles.column, styles.header]}>
          <GlassBackButton onPress={() => backOrHome(router)} />
        </View>
        <ScrollView
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.column, styles.content, { paddingBottom: insets.bottom + 40 }]}
        >
          <PageHead page={page} age={resource && relativeTime(resource.created_at)} onOpen={openLink} />
          {notice !== null && (
            <Text role="alert" style={styles.notice}>
              {notice}
            </Text>
          )}
          <View style={styles.divider} />
          <Moments moments={resource?.moments ?? []} onOpen={openLink} />
          {resource && !error ? (
            <Text selectable style={styles.body}>
              {resource.content}
            </Text>
          ) : (
            <PageState error={error} />
          )}
        </ScrollView>
      </View>
    </GlobalBackground>
  );
}

/** Reads the material of the page. Without a place there is nothing to read. */
function useResource(place: ResourcePage['place']) {
  const topicId = place?.topicId ?? null;
  const resourceId = place?.resourceId ?? null;
  const [resource, setResource] = useState<Resource | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  useEffect(() => {
    if (topicId === null || resourceId === null) return;
    let wanted = true;
    setFailure(null);
    getResource(topicId, resourceId).then(
      (read) => wanted && setResource(read),
      (error) => wanted && setFailure(userMessage(error)),
    );
    return () => {
      wanted = false;
    };
  }, [topicId, resourceId]);
  return { resource, error: place ? failure : t('resource.unidentified') };
}

type OpenLink = (address: string) => Promise<void>;

function PageHead({ page, age, onOpen }: { page: ResourcePage; age: string | null; onOpen: OpenLink }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { title, kindWord, source, sourceLabel, videoId } = page;
  const openSource = () => void (source && onOpen(source));
  return (
    <>
      {videoId !== null && <VideoStill videoId={videoId} label={sourceLabel} onPress={openSource} />}
      <Text role="heading" numberOfLines={2} style={styles.title}>
        {title}
      </Text>
      <View style={styles.about}>
        <Text numberOfLines={1} style={styles.meta}>
          {metaLine(kindWord, age)}
        </Text>
        {source !== null && (
          <Pressable
            role="link"
            aria-label={sourceLabel}
            onPress={openSource}
            style={({ pressed }) => [styles.source, pressed && styles.sourcePressed]}
          >
            <Glyph name="link" size={13} color={theme.ACCENT_INK} />
            <Text numberOfLines={1} style={styles.sourceLabel}>
              {sourceLabel}
            </Text>
            <Glyph name="external-link" size={13} color={theme.ACCENT_INK} />
          </Pressable>
        )}
      </View>
    </>
  );
}

function VideoStill({ videoId, label, onPress }: { videoId: string; label: string; onPress: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [failed, setFailed] = useState(false);
  return (
    <Pressable
      role="link"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.still, pressed && styles.stillPressed]}
    >
      {failed ? (
        <Glyph name="video" size={30} color={theme.ICON_CHROME} />
      ) : (
        <Image
          accessible={false}
          source={{ uri: videoStill(videoId) }}
          resizeMode="cover"
          onError={() => setFailed(true)}
          style={styles.picture}
        />
      )}
    </Pressable>
  );
}

type Moment = NonNullable<Resource['moments']>[number];

function Moments({ moments, onOpen }: { moments: readonly Moment[]; onOpen: OpenLink }) {
  const styles = useStyles();
  if (moments.length === 0) return null;
  return (
    <>
      <Text role="heading" aria-level={2} style={styles.momentsLabel}>
        {t('resource.moment_count', { count: moments.length })}
      </Text>
      <View>
        {moments.map((moment, index) => (
          <MomentRow
            // biome-ignore lint/suspicious/noArrayIndexKey: a quotation can be there twice, and the list never changes
            key={index}
            moment={moment}
            last={index === moments.length - 1}
            onOpen={onOpen}
          />
        ))}
      </View>
      <View style={styles.divider} />
    </>
  );
}

function MomentRow({ moment, last, onOpen }: { moment: Moment; last: boolean; onOpen: OpenLink }) {
  const { seconds, quote, url } = moment;
  const styles = useStyles();
  const { theme } = useTheme();
  const stamp = formatStamp(seconds);
  const words = (
    <>
      <Text style={[styles.stamp, !url && styles.stampAlone]}>{stamp}</Text>
      <Text numberOfLines={2} style={styles.quote}>
        {quote}
      </Text>
    </>
  );
  const label = `${stamp} — ${quote}`;
  const row = [styles.moment, !last && styles.momentLine];
  if (!url) {
    return (
      <View accessible aria-label={label} style={row}>
        {words}
      </View>
    );
  }
  return (
    <Pressable
      role="link"
      aria-label={label}
      onPress={() => void onOpen(url)}
      style={({ pressed }) => [row, pressed && styles.momentPressed]}
    >
      {words}
      <Glyph name="chevron-right" size={15} color={theme.ACCENT_INK} />
    </Pressable>
  );
}

function PageState({ error }: { error: string | null }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View role={error === null ? 'status' : 'alert'} style={styles.state}>
      {error === null ? (
        <ActivityIndicator color={theme.ACCENT_INK} />
      ) : (
        <Glyph name="cloud-off" size={26} color={theme.TEXT_SUB} />
      )}
      <Text style={styles.stateLabel}>{t(error === null ? 'common.loading' : 'resource.load_failed')}</Text>
      {error !== null && (
        <Text numberOfLines={4} style={styles.stateDetail}>
          {error}
        </Text>
      )}
    </View>
  );
}

const useStyles = createThemedStyles((theme) => {
  const hairline = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    page: { flex: 1 },
    column: {
      width: '100%',
      maxWidth: READING_MAX_WIDTH + 40,
      alignSelf: 'center',
      paddingHorizontal: 20,
    },
    header: { paddingTop: 6, paddingBottom: 12 },
    content: { paddingTop: 6 },
    still: {
      width: '100%',
      aspectRatio: 16 / 9,
      marginBottom: 18,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 14,
      borderWidth: hairline,
      borderColor: theme.THUMB_BORDER,
      backgroundColor: theme.ROW_PRESSED,
    },
    stillPressed: { opacity: 0.85 },
    picture: { width: '100%', height: '100%' },
    title: {
      fontSize: 26,
      lineHeight: 29.12,
      fontWeight: '800',
      letterSpacing: 0.2,
      color: theme.TEXT_PRIMARY_DEEP,
    },
    about: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      marginTop: 12,
    },
    meta: {
      flexShrink: 1,
      fontSize: 13,
      lineHeight: 17,
      fontWeight: '500',
      letterSpacing: -0.1,
      color: theme.TEXT_FAINT,
    },
    source: {
      height: 36,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 7,
      paddingHorizontal: 14,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: theme.HEADER_GLASS_BORDER,
      backgroundColor: theme.HEADER_GLASS_FILL,
    },
    sourcePressed: { opacity: 0.75 },
    sourceLabel: { fontSize: 14, fontWeight: '600', letterSpacing: -0.2, color: theme.ACCENT_INK },
    notice: { marginTop: 8, fontSize: 12.5, color: theme.TEXT_FAINT },
    divider: { height: hairline, marginTop: 16, marginBottom: 18, backgroundColor: theme.ROW_DIVIDER },
    momentsLabel: {
      marginBottom: 4,
      fontSize: 13,
      fontWeight: '700',
      letterSpacing: -0.1,
      color: theme.TEXT_SUB,
    },
    moment: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12 },
    momentLine: { borderBottomWidth: hairline, borderBottomColor: theme.ROW_DIVIDER },
    momentPressed: { backgroundColor: theme.ROW_PRESSED },
    stamp: { minWidth: 46, fontSize: 13, fontWeight: '700', color: theme.ACCENT_INK },
    stampAlone: { color: theme.TEXT_FAINT },
    quote: { flex: 1, fontSize: 14.5, lineHeight: 20, color: theme.TEXT_PRIMARY_DEEP },
    body: { fontSize: 16, lineHeight: 25, color: theme.TEXT_PRIMARY_DEEP },
    state: { alignItems: 'center', gap: 12, paddingHorizontal: 24, paddingVertical: 40 },
    stateLabel: {
      fontSize: 15.5,
      fontWeight: '500',
      letterSpacing: -0.2,
      textAlign: 'center',
      color: theme.TEXT_SUB,
    },
    stateDetail: {
      fontSize: 12.5,
      lineHeight: 17,
      textAlign: 'center',
      color: theme.STATE_DETAIL_SLATE,
    },
  });
});
