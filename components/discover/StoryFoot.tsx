import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, {
  ReduceMotion,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { Glyph } from '@/components/controls/Glyph';
import { useReduceMotion } from '@/components/layout/useReduceMotion';
import { t } from '@/i18n';
import { STORY_KEYS, type StoryInks, storyButtonLabel } from '@/lib/discover/stories';
import { useAccentStyle } from './StoryHead';

export const FOOT_HEIGHT = 52;
const REVEAL_MS = 300;

interface StoryFootProps {
  index: number;
  position: SharedValue<number>;
  inks: StoryInks;
  onBack: () => void;
  onNext: () => void;
}

export function StoryFoot({ index, position, inks, onBack, onNext }: StoryFootProps) {
  const accent = useAccentStyle(position);
  return (
    <View style={styles.row}>
      <PreviousButton shown={index > 0} inks={inks} onPress={onBack} />
      <Pressable
        role="button"
        onPress={onNext}
        style={({ pressed }) => [styles.next, pressed && styles.nextPressed]}
      >
        <Animated.View style={[styles.nextFill, accent]} />
        <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.nextLabel}>
          {storyButtonLabel(index, STORY_KEYS.length)}
        </Text>
      </Pressable>
    </View>
  );
}

function PreviousButton({ shown, inks, onPress }: { shown: boolean; inks: StoryInks; onPress: () => void }) {
  const reduceMotion = useReduceMotion();
  const reveal = useSharedValue(0);
  useEffect(() => {
    const end = shown ? 1 : 0;
    reveal.set(
      reduceMotion ? end : withTiming(end, { duration: REVEAL_MS, reduceMotion: ReduceMotion.Never }),
    );
  }, [shown, reduceMotion, reveal]);
  const room = useAnimatedStyle(() => ({
    opacity: reveal.get(),
    width: FOOT_HEIGHT * reveal.get(),
    marginRight: 10 * reveal.get(),
  }));
  return (
    <Animated.View aria-hidden={!shown} style={[styles.previous, room]}>
      <Pressable
        role="button"
        aria-label={t('discover.back')}
        disabled={!shown}
        onPress={onPress}
        style={({ pressed }) => [
          styles.previousCircle,
          { backgroundColor: inks.back },
          pressed && styles.previousPressed,
        ]}
      >
        <Glyph name="chevron-left" size={24} color={inks.title} />
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingHorizontal: 20 },
  previous: { height: FOOT_HEIGHT, overflow: 'hidden' },
  previousCircle: {
    width: FOOT_HEIGHT,
    height: FOOT_HEIGHT,
    borderRadius: FOOT_HEIGHT / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  previousPressed: { opacity: 0.6 },
  next: {
    flex: 1,
    height: FOOT_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 20,
  },
  nextFill: { ...StyleSheet.absoluteFill, borderRadius: FOOT_HEIGHT / 2 },
  nextPressed: { opacity: 0.85 },
  nextLabel: { fontSize: 17, fontWeight: '700', color: '#fff' },
});
