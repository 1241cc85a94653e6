import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Spinner } from '@/components/controls/Spinner';
import { t } from '@/i18n';
import { mapFailureLine } from '@/lib/backend/fileReading';
import { MAP_COLOURS, MAP_INKS } from '@/lib/study/map/mapColours';
import type { Scheme } from '@/lib/theme/scheme';

interface MapNoticeProps {
  gone: boolean;
  making: boolean;
  failure: string | null | undefined;
  scheme: Scheme;
  onRetry: () => void;
}

/** What stands in the middle of the screen while there is no map to draw. */
export function MapNotice({ gone, making, failure, scheme, onRetry }: MapNoticeProps) {
  const { controlInk, controlSub } = MAP_COLOURS[scheme];
  const text = gone ? t('map.gone') : making ? t('map.making') : mapFailureLine(failure);
  return (
    <View style={styles.notice}>
      {making && !gone && <Spinner size="large" color={scheme === 'dark' ? controlInk : MAP_INKS.act} />}
      <Text
        accessibilityLiveRegion="polite"
        style={[styles.text, { color: making && !gone ? controlSub : controlInk }]}
      >
        {text}
      </Text>
      {!gone && !making && (
        <Pressable
          role="button"
          onPress={onRetry}
          hitSlop={6}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Text style={[styles.retry, { color: scheme === 'dark' ? '#A9A7FF' : MAP_INKS.act }]}>
            {t('map.try_again')}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14, paddingHorizontal: 32 },
  text: { maxWidth: 360, fontSize: 16, lineHeight: 23, fontWeight: '600', textAlign: 'center' },
  retry: { paddingVertical: 10, paddingHorizontal: 14, fontSize: 16, fontWeight: '700' },
  pressed: { opacity: 0.7 },
});
