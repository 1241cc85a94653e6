import { type ReactNode, useEffect, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useReduceMotion } from '@/components/layout/useReduceMotion';
import { useWindowInsets } from '@/components/layout/WindowInsets';
import { NavCard } from '@/components/library/sidebar/NavCard';
import { createThemedStyles, GlobalBackground } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { CHAT_CARD } from '@/lib/layout/chatCard';
import { CHAT_SIDEBAR_MS, chatCardLeftAt, scrimOpacity } from '@/lib/layout/columnMotion';
import type { LayoutClass } from '@/lib/layout/layoutClass';
import { cardHeaderInset, statusBarBottom, type TopLine, topLine } from '@/lib/layout/topLine';
import { panelColours } from '@/lib/panels/panelColours';
import { androidShadow } from '@/lib/theme/shadows';

interface ChatFrameProps {
  layout: LayoutClass;
  sidebarShown: boolean;
  hideSidebar: () => void;
  sidebar: ReactNode;
  /** The two ends of the bar at the sidebar's foot. */
  barLeft: ReactNode;
  barRight: ReactNode;
  children: ReactNode;
}

/**
 * A phone's chat fills the screen. On a wide window it is a card, with the sidebar beside it, or over it where there is
 * less room. The chat itself keeps its place in the tree, so that a resized window loses nothing of it.
 */
export function ChatFrame({ layout, sidebarShown, hideSidebar, children, ...parts }: ChatFrameProps) {
  const reduceMotion = useReduceMotion();
  const leftInset = useSafeAreaInsets().left;
  const line = useTopLine();
  const sidebar = useSharedValue(sidebarShown ? 1 : 0);
  const topics = useSharedValue(0);
  useEffect(() => {
    const goal = sidebarShown ? 1 : 0;
    sidebar.set(withTiming(goal, { duration: CHAT_SIDEBAR_MS, easing: Easing.out(Easing.cubic) }));
  }, [sidebarShown, sidebar]);
  return (
    <GlobalBackground>
      <ChatCard layout={layout} line={line} sidebar={sidebar}>
        {children}
      </ChatCard>
      {layout === 'overlay' && <Scrim sidebar={sidebar} shown={sidebarShown} onPress={hideSidebar} />}
      {layout !== 'phone' && (
        <NavCard
          sidebar={sidebar}
          topics={topics}
          leftInset={leftInset}
          top={line.surface}
          reduceMotion={reduceMotion}
          sidebarLive={sidebarShown}
          topicsLive={false}
          sidebarPane={parts.sidebar}
          barLeft={parts.barLeft}
          barRight={parts.barRight}
        />
      )}
    </GlobalBackground>
  );
}

function useTopLine(): TopLine {
  const { system, windowed, statusBar } = useWindowInsets();
  return useMemo(
    () => topLine(statusBarBottom(system.top, statusBar), windowed),
    [system.top, statusBar, windowed],
  );
}

interface ChatCardProps {
  layout: LayoutClass;
  line: TopLine;
  sidebar: SharedValue<number>;
  children: ReactNode;
}

function ChatCard({ layout, line, sidebar, children }: ChatCardProps) {
  const styles = useStyles();
  const reduceMotion = useReduceMotion();
  const phone = layout === 'phone';
  const safe = useSafeAreaInsets();
  const leftInset = safe.left;
  const place = useAnimatedStyle(() => ({
    left: chatCardLeftAt(layout, sidebar.get(), 0, leftInset, reduceMotion),
  }));
  const insets = useMemo(
    () =>
      phone
        ? safe
        : {
            top: cardHeaderInset(line),
            bottom: Math.max(0, safe.bottom - CHAT_CARD.gap),
            left: 0,
            right: 0,
          },
    [phone, line, safe],
  );
  return (
    <Animated.View
      style={[
        phone ? styles.whole : [styles.card, { top: line.surface, right: CHAT_CARD.gap + safe.right }],
        place,
      ]}
    >
      <View style={[styles.fill, !phone && styles.rounded]}>
        <SafeAreaInsetsContext.Provider value={insets}>{children}</SafeAreaInsetsContext.Provider>
      </View>
      {!phone && <View style={styles.outline} />}
    </Animated.View>
  );
}

interface ScrimProps {
  sidebar: SharedValue<number>;
  shown: boolean;
  onPress: () => void;
}

function Scrim({ sidebar, shown, onPress }: ScrimProps) {
  const styles = useStyles();
  const fade = useAnimatedStyle(() => ({ opacity: scrimOpacity(sidebar.get(), 0) }));
  return (
    <Animated.View style={[styles.scrim, { pointerEvents: shown ? 'auto' : 'none' }, fade]}>
      {shown && (
        <Pressable role="button" aria-label={t('chat.sidebar_hide')} onPress={onPress} style={styles.fill} />
      )}
    </Animated.View>
  );
}

const useStyles = createThemedStyles((theme, scheme) =>
  StyleSheet.create({
    card: {
      position: 'absolute',
      bottom: CHAT_CARD.gap,
      borderRadius: CHAT_CARD.radius,
      backgroundColor: theme.HEADER_FADE_SOLID,
      ...androidShadow(theme.SHADOW_SLATE, 6, 0.1, 24),
    },
    whole: { position: 'absolute', top: 0, right: 0, bottom: 0 },
    rounded: { borderRadius: CHAT_CARD.radius, overflow: 'hidden' },
    outline: {
      ...StyleSheet.absoluteFill,
      borderRadius: CHAT_CARD.radius,
      borderWidth: scheme === 'dark' ? StyleSheet.hairlineWidth : 0,
      borderColor: panelColours(theme, scheme).line,
      pointerEvents: 'none',
    },
    scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.28)' },
    fill: { flex: 1 },
  }),
);
