import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { formatStamp } from '@/lib/answer/prose/citePlaces';
import type { Resource } from '@/lib/backend/materials';

type Moment = NonNullable<Resource['moments']>[number];

interface ResourceMomentsProps {
  moments: readonly Moment[];
  onOpen: (address: string) => void;
}

/** The places of a video that its text quotes. Each opens the video there. */
export function ResourceMoments({ moments, onOpen }: ResourceMomentsProps) {
  const styles = useStyles();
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
    </>
  );
}

interface MomentRowProps extends Pick<ResourceMomentsProps, 'onOpen'> {
  moment: Moment;
  last: boolean;
}

function MomentRow({ moment, last, onOpen }: MomentRowProps) {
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
      onPress={() => onOpen(url)}
      style={({ pressed }) => [row, pressed && styles.momentPressed]}
    >
      {words}
      <Glyph name="chevron-right" size={15} color={theme.ACCENT_INK} />
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    momentsLabel: {
      marginBottom: 4,
      fontSize: 13,
      fontWeight: '700',
      letterSpacing: -0.1,
      color: theme.TEXT_SUB,
    },
    moment: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12 },
    momentLine: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.ROW_DIVIDER },
    momentPressed: { backgroundColor: theme.ROW_PRESSED },
    stamp: { minWidth: 46, fontSize: 13, fontWeight: '700', color: theme.ACCENT_INK },
    stampAlone: { color: theme.TEXT_FAINT },
    quote: { flex: 1, fontSize: 14.5, lineHeight: 20, color: theme.TEXT_PRIMARY_DEEP },
  }),
);
