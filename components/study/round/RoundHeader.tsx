import { useEffect } from 'react';
import { Pressable, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Glyph } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { useRoundStyles } from './roundStyles';

interface RoundHeaderProps {
  label: string;
  title: string;
  left: number;
  leftLabel: string;
  onBack: () => void;
}

/** What is being practised, and how much of it is left. */
export function RoundHeader({ label, title, left, leftLabel, onBack }: RoundHeaderProps) {
  const styles = useRoundStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.header}>
      <View style={[styles.capsule, styles.titleCapsule]}>
        <Pressable
          role="button"
          aria-label={t('common.back')}
          hitSlop={8}
          onPress={onBack}
          style={({ pressed }) => [styles.smallBack, pressed && styles.dimmed]}
        >
          <Glyph name="chevron-left" size={18} color={theme.ICON_CHROME} />
        </Pressable>
        <View style={styles.divider} />
        <View style={styles.titles}>
          <Text style={styles.label}>{label}</Text>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
        </View>
      </View>
      <View accessible aria-label={`${left} ${leftLabel}`} style={[styles.capsule, styles.countCapsule]}>
        <View style={styles.dot} />
        <View>
          <Text style={styles.count}>{left}</Text>
          <Text style={styles.countLabel}>{leftLabel}</Text>
        </View>
      </View>
    </View>
  );
}

const GROWTH = { duration: 400, easing: Easing.out(Easing.cubic) };

interface RoundTrackProps {
  /** What is being practised. */
  label: string;
  /** How far the round has come, from 0 to 1. */
  progress: number;
}

export function RoundTrack({ label, progress }: RoundTrackProps) {
  const styles = useRoundStyles();
  const reached = useSharedValue(0);
  useEffect(() => {
    reached.set(withTiming(progress, GROWTH));
  }, [reached, progress]);
  const width = useAnimatedStyle(() => ({ width: `${reached.get() * 100}%` }));
  return (
    <View
      role="progressbar"
      accessible
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(progress * 100)}
      style={styles.track}
    >
      <Animated.View style={[styles.bar, width]} />
    </View>
  );
}

/** The head of a screen on which no round is running. */
export function BackCircle({ onBack }: { onBack: () => void }) {
  const styles = useRoundStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.backRow}>
      <Pressable
        role="button"
        aria-label={t('common.back')}
        hitSlop={8}
        onPress={onBack}
        style={({ pressed }) => [styles.back, pressed && styles.dimmed]}
      >
        <Glyph name="chevron-left" size={20} color={theme.ICON_CHROME} />
      </Pressable>
    </View>
  );
}
