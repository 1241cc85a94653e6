import { useLayoutEffect, useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useReduceMotion } from '@/components/layout/useReduceMotion';
import type { CardMark, CardRound } from '@/lib/study/cardRound';
import { FLY_MS, releaseMark, SNAP_BACK_SPRING } from '@/lib/study/cardSwipe';

/** How far a marked card flies, in widths of its own. */
const FLY_FACTOR = 1.5;
/** Of what takes the place of motion for students who asked for less. */
const FADE_MS = 150;

export interface CardFlight {
  dragX: SharedValue<number>;
  opacity: SharedValue<number>;
  width: SharedValue<number>;
  /** Lets the card that is up leave with its mark, as a swipe would. Nothing while one is leaving. */
  flyOff: (mark: CardMark) => void;
  isLeaving: () => boolean;
  gesture: ReturnType<typeof Gesture.Pan>;
}

/** Moves the card that is up: with the finger, off the screen with its mark, and the next one into its place. */
export function useCardFlight(round: CardRound, isUp: boolean, commit: (mark: CardMark) => void): CardFlight {
  const reduceMotion = useReduceMotion();
  const dragX = useSharedValue(0);
  const opacity = useSharedValue(1);
  const width = useSharedValue(0);
  /** A card is leaving: it can't take a second mark. */
  const locked = useSharedValue(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each round value brings a card of its own
  useLayoutEffect(() => {
    cancelAnimation(dragX);
    dragX.set(0);
    locked.set(false);
    opacity.set(reduceMotion ? withTiming(1, { duration: FADE_MS }) : 1);
  }, [round, reduceMotion, dragX, opacity, locked]);

  return useMemo(() => {
    const leave = (mark: CardMark) => {
      'worklet';
      if (locked.get()) return;
      locked.set(true);
      const gone = (finished?: boolean) => {
        'worklet';
        if (finished) scheduleOnRN(commit, mark);
      };
      if (reduceMotion) {
        opacity.set(withTiming(0, { duration: FADE_MS }, gone));
      } else {
        const away = (mark === 'known' ? 1 : -1) * width.get() * FLY_FACTOR;
        dragX.set(withTiming(away, { duration: FLY_MS, easing: Easing.out(Easing.cubic) }, gone));
      }
    };
    const gesture = Gesture.Pan()
      .enabled(isUp)
      .activeOffsetX([-12, 12])
      .failOffsetY([-10, 10])
      .onUpdate(({ translationX }) => {
        if (!locked.get()) dragX.set(translationX);
      })
      .onEnd(({ translationX, velocityX }) => {
        if (locked.get()) return;
        const mark = releaseMark(translationX, velocityX, width.get());
        if (mark) leave(mark);
        else dragX.set(reduceMotion ? withTiming(0, { duration: FADE_MS }) : withSpring(0, SNAP_BACK_SPRING));
      })
      .onFinalize((_, ended) => {
        // Taken away by the system in mid-drag: the card goes back.
        if (!ended && !locked.get()) dragX.set(withTiming(0, { duration: FADE_MS }));
      });
    return { dragX, opacity, width, flyOff: leave, isLeaving: () => locked.get(), gesture };
  }, [dragX, opacity, width, locked, reduceMotion, isUp, commit]);
}
