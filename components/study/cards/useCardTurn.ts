import { useCallback, useRef, useState } from 'react';
import { Easing, type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

export type CardFace = 'front' | 'back';

const NARROW = { duration: 130, easing: Easing.in(Easing.quad) };
const WIDEN = { duration: 170, easing: Easing.out(Easing.quad) };

export interface CardTurn {
  face: CardFace;
  /** The width of the turning card, as a part of its own. */
  scale: SharedValue<number>;
  /** Nothing while the card is turning already. */
  turn: () => void;
  toFront: () => void;
}

/** Turns a card over. It narrows to nothing, changes its side, and widens again. */
export function useCardTurn(): CardTurn {
  const [face, setFace] = useState<CardFace>('front');
  const scale = useSharedValue(1);
  const turning = useRef(false);
  const finish = useCallback(() => {
    turning.current = false;
  }, []);
  const changeSide = useCallback(() => {
    if (!turning.current) return;
    setFace((shown) => (shown === 'front' ? 'back' : 'front'));
    scale.set(
      withTiming(1, WIDEN, (finished) => {
        'worklet';
        if (finished) scheduleOnRN(finish);
      }),
    );
  }, [scale, finish]);
  const turn = useCallback(() => {
    if (turning.current) return;
    turning.current = true;
    scale.set(
      withTiming(0, NARROW, (finished) => {
        'worklet';
        if (finished) scheduleOnRN(changeSide);
      }),
    );
  }, [scale, changeSide]);
  const toFront = useCallback(() => {
    turning.current = false;
    scale.set(1);
    setFace('front');
  }, [scale]);
  return { face, scale, turn, toFront };
}
