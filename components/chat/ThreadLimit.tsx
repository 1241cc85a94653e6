import { useCallback } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useStore } from '@/components/controls/useStore';
import { LimitCard } from '@/components/usage/LimitCard';
import { endLimit, restoreSaved } from '@/lib/chat/chatLimit';
import { LIMIT_CARD_SCROLL_MS } from '@/lib/chat/sentRunway';
import { blocksComposer, savedRowText } from '@/lib/usage/limitWords';
import { useChat } from './ChatContext';

/** The limit card at the end of the thread, after a message was refused for want of budget. */
export function ThreadLimit() {
  const chat = useChat();
  const limit = useStore(chat.limit);
  const onReset = useCallback(() => endLimit(chat, chat.composer), [chat]);
  if (!limit) return null;
  const { refusal, saved } = limit;

  function restore(): void {
    restoreSaved(chat, chat.composer);
    chat.input.current?.focus();
  }

  return (
    <Animated.View
      // Another refusal is another card, which is brought into view as well.
      key={`${refusal.metric} ${refusal.resets_at}`}
      entering={FadeIn.duration(180)}
      onLayout={() => setTimeout(() => chat.list.current?.jumpToLatest(), LIMIT_CARD_SCROLL_MS)}
      style={styles.card}
    >
      <LimitCard
        refusal={refusal}
        saved={savedRowText(saved)}
        waiting={blocksComposer(refusal)}
        onRestore={restore}
        onReset={onReset}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ card: { alignSelf: 'stretch', marginTop: 6 } });
