import { useCallback, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useStore } from '@/components/controls/useStore';
import { LimitCard } from '@/components/usage/LimitCard';
import { LIMIT_CARD_SCROLL_MS } from '@/lib/chat/list/sentRunway';
import { endLimit, restoreSaved } from '@/lib/chat/thread/chatLimit';
import { blocksComposer, savedRowText } from '@/lib/usage/limitWords';
import type { QuotaRefusal } from '@/lib/usage/quotaRefusal';
import { useChat } from './ChatContext';

/** The limit card at the end of the thread, after a message was refused for want of budget. */
export function ThreadLimit() {
  const chat = useChat();
  const limit = useStore(chat.limit);
  const speaking = useStore(chat.live.open);
  const broughtIntoView = useRef<QuotaRefusal | null>(null);
  const onReset = useCallback(() => {
    endLimit(chat, chat.composer);
    void chat.usage.read(); // by the old figures photos and Expert would still be refused
  }, [chat]);
  if (!limit) return null;
  const { refusal, saved } = limit;

  function restore(): void {
    restoreSaved(chat, chat.composer);
    chat.input.current?.focus();
  }

  function bringIntoView(): void {
    if (broughtIntoView.current === refusal) return;
    broughtIntoView.current = refusal;
    setTimeout(() => chat.list.current?.jumpToLatest(), LIMIT_CARD_SCROLL_MS);
  }

  return (
    <Animated.View entering={FadeIn.duration(180)} onLayout={bringIntoView} style={styles.card}>
      <LimitCard
        refusal={refusal}
        saved={savedRowText(saved)}
        waiting={blocksComposer(refusal) && !speaking}
        onRestore={restore}
        onReset={onReset}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ card: { alignSelf: 'stretch', marginTop: 6 } });
