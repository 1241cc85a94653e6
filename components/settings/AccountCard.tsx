import { LinearGradient } from 'expo-linear-gradient';
import { useId, useState } from 'react';
import { type LayoutChangeEvent, Pressable, StyleSheet, Text, View } from 'react-native';
import Svg, { Ellipse, RadialGradient, Stop } from 'react-native-svg';
import { FittedText } from '@/components/controls/FittedText';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { avatarInitial } from '@/lib/library/rowTexts';
import {
  ACCOUNT_BUTTON,
  ACCOUNT_CARD,
  type AccountCardLook,
  AVATAR_SIZE,
  avatarCircle,
  bloomGeometry,
  bloomStops,
  CARD_SIZE_GUESS,
  gradientLine,
} from '@/lib/settings/accountCard';
import { barWidth } from '@/lib/usage/usageRows';
import { settingsUsage, type UsageSummary } from '@/lib/usage/usageSummary';
import type { AccountFigures } from './useAccountFigures';

interface Size {
  width: number;
  height: number;
}

const useLook = (): AccountCardLook => ACCOUNT_CARD[useTheme().resolved];

/** Whose account this is, and how much of its budget is used. */
export function AccountCard({ email, emailFailed, usage }: AccountFigures) {
  const styles = useStyles();
  const look = useLook();
  const [size, setSize] = useState<Size | null>(null);

  function measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
    const { width, height } = layout;
    setSize((known) => (known?.width === width && known.height === height ? known : { width, height }));
  }

  const { width, height } = size ?? CARD_SIZE_GUESS;
  return (
    <View style={styles.shadow}>
      <View style={styles.card} onLayout={measure}>
        <LinearGradient
          colors={look.gradient}
          {...gradientLine(look.gradientAngle, width, height)}
          style={styles.ground}
        />
        {size && <Bloom size={size} />}
        <View style={styles.owner}>
          <Avatar letter={avatarInitial(email)} />
          <Text numberOfLines={1} style={styles.email}>
            {emailFailed ? t('settings.account_failed') : (email ?? '—')}
          </Text>
        </View>
        <UsageLine summary={settingsUsage(usage)} />
        <UsageButton />
      </View>
    </View>
  );
}

function Bloom({ size: { width, height } }: { size: Size }) {
  const styles = useStyles();
  const look = useLook();
  const id = useId();
  return (
    <View aria-hidden style={styles.ground}>
      <Svg width={width} height={height}>
        <RadialGradient id={id} cx="50%" cy="50%" r="50%">
          {bloomStops(look).map(({ offset, opacity }) => (
            <Stop key={offset} offset={offset} stopColor={look.bloom} stopOpacity={opacity} />
          ))}
        </RadialGradient>
        <Ellipse {...bloomGeometry(look, width, height)} fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}

function Avatar({ letter }: { letter: string | null }) {
  const styles = useStyles();
  const look = useLook();
  return (
    <View aria-hidden style={styles.avatar}>
      {look.avatar && (
        <LinearGradient
          colors={look.avatar}
          {...gradientLine(look.avatarAngle, AVATAR_SIZE, AVATAR_SIZE)}
          style={styles.ground}
        />
      )}
      {letter !== null && <Text style={styles.letter}>{letter}</Text>}
    </View>
  );
}

function UsageLine({ summary: { label, text, fraction } }: { summary: UsageSummary }) {
  const styles = useStyles();
  const look = useLook();
  return (
    <View role="group" accessible aria-label={`${label}, ${text}`} style={styles.usage}>
      <View style={styles.figures}>
        <Text style={styles.label}>{label}</Text>
        <FittedText style={styles.figure}>{text}</FittedText>
      </View>
      <View style={styles.track}>
        {fraction > 0 && (
          <LinearGradient
            colors={look.fill}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 0 }}
            style={[styles.fill, { width: barWidth(fraction) }]}
          />
        )}
      </View>
    </View>
  );
}

function UsageButton() {
  const styles = useStyles();
  const openScreen = useOpenScreen();
  return (
    <Pressable
      role="button"
      onPress={() => openScreen('/usage')}
      style={({ pressed }) => [styles.buttonTouch, pressed && styles.pressed]}
    >
      <View style={styles.button}>
        <Text style={styles.buttonLabel}>{t('settings.usage_details')}</Text>
      </View>
    </Pressable>
  );
}

const useStyles = createThemedStyles((_, scheme) => {
  const look = ACCOUNT_CARD[scheme];
  return StyleSheet.create({
    shadow: { borderRadius: 26, boxShadow: look.shadow },
    card: { borderRadius: 26, padding: 18, overflow: 'hidden' },
    ground: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
    owner: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    avatar: {
      ...avatarCircle(look),
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: look.avatarFill,
      borderColor: look.avatarBorder ?? 'transparent',
    },
    letter: { fontSize: 20, fontWeight: '700', color: look.avatarInk },
    email: { flex: 1, fontSize: 16, fontWeight: '600', color: look.ink },
    usage: { marginTop: 16, gap: 8 },
    figures: { minHeight: 34, flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
    label: { paddingBottom: 3, fontSize: 14, fontWeight: '500', color: look.labelInk },
    figure: {
      flex: 1,
      textAlign: 'right',
      fontSize: 28,
      lineHeight: 34,
      fontWeight: '800',
      fontVariant: ['tabular-nums'],
      color: look.ink,
    },
    track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: look.track },
    fill: { height: 6, borderRadius: 3 },
    buttonTouch: {
      minHeight: ACCOUNT_BUTTON.touch,
      justifyContent: 'center',
      marginTop: ACCOUNT_BUTTON.gapAbove - ACCOUNT_BUTTON.slop,
      marginBottom: -ACCOUNT_BUTTON.slop,
    },
    pressed: { opacity: 0.8 },
    button: {
      minHeight: ACCOUNT_BUTTON.height,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 16,
      borderRadius: ACCOUNT_BUTTON.radius,
      backgroundColor: look.secondaryFill,
    },
    buttonLabel: {
      fontSize: 14,
      lineHeight: ACCOUNT_BUTTON.lineHeight,
      fontWeight: '600',
      color: look.secondaryInk,
    },
  });
});
