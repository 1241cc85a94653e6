import { Pressable, StyleSheet } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useBackButton } from '@/components/layout/useBackButton';
import { t } from '@/i18n';
import { scrimOpacity } from '@/lib/layout/columnMotion';
import { coversChat, type WideChat } from './useWideChat';

/** Dims the chat under the columns that lie over it. */
export function ChatScrim({ wide }: { wide: WideChat }) {
  const { columns, sidebarP, topicsP, swipes, dismiss } = wide;
  const covers = coversChat(wide);
  useBackButton(covers, dismiss);
  const fade = useAnimatedStyle(() => ({ opacity: scrimOpacity(sidebarP.get(), topicsP.get()) }));
  if (columns !== 'overlay') return null;
  return (
    <GestureDetector gesture={swipes.scrim}>
      <Animated.View style={[styles.scrim, { pointerEvents: covers ? 'auto' : 'none' }, fade]}>
        {covers && (
          <Pressable
            role="button"
            aria-label={t('chat.sidebar_hide')}
            onPress={dismiss}
            style={StyleSheet.absoluteFill}
          />
        )}
      </Animated.View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.28)' },
});
