import { useState } from 'react';
import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { videoStill } from '@/lib/library/topicPictures';
import { metaLine } from '@/lib/notebook/metaLine';
import type { ResourcePage } from '@/lib/notebook/resourcePage';

interface ResourceHeadProps {
  page: ResourcePage;
  /** How long ago the material was added; null until that is known. */
  age: string | null;
  onOpen: (address: string) => void;
}

/** What a material is: its name, its kind, and the way to the page or video behind it. */
export function ResourceHead({ page, age, onOpen }: ResourceHeadProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { title, kindWord, source, sourceLabel, videoId } = page;
  const openSource = () => {
    if (source !== null) onOpen(source);
  };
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

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    still: {
      width: '100%',
      aspectRatio: 16 / 9,
      marginBottom: 18,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 14,
      borderWidth: StyleSheet.hairlineWidth,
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
  }),
);
