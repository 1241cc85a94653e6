import { type ReactNode, useEffect } from 'react';
import { Dimensions, LayoutAnimation, type ScaledSize, StyleSheet } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { layoutClass } from '@/lib/layout/layoutClass';
import { RESIZE_FADE_MS, RESIZE_MOVE_MS, type ResizeStep, resizeStep } from '@/lib/layout/resizeStep';
import { crumb } from '@/lib/start/crumbs';
import { useReduceMotion } from './useReduceMotion';

function resizeCrumb(from: ScaledSize, to: ScaledSize, step: ResizeStep): string {
  const size = ({ width, height }: ScaledSize) => `${Math.round(width)}x${Math.round(height)}`;
  return `${size(from)}→${size(to)} ${layoutClass(from.width)}→${layoutClass(to.width)} ${step}`;
}

/** Holds the stack of screens and softens a change of the window's size: a turned phone, a split screen. */
export function ResizeMotion({ children }: { children: ReactNode }) {
  const reduceMotion = useReduceMotion();
  const opacity = useSharedValue(1);

  useEffect(() => {
    let size = Dimensions.get('window');
    let changedAt = 0;
    const subscription = Dimensions.addEventListener('change', ({ window }) => {
      const now = Date.now();
      const step = resizeStep(size, window, now - changedAt);
      crumb('window', 'resize', resizeCrumb(size, window, step));
      if (window.width !== size.width || window.height !== size.height) changedAt = now;
      size = window;
      if (reduceMotion) return;
      if (step === 'fade') {
        opacity.set(0);
        opacity.set(
          withTiming(1, {
            duration: RESIZE_FADE_MS,
            easing: Easing.out(Easing.quad),
            reduceMotion: ReduceMotion.Never,
          }),
        );
      } else if (step === 'move') {
        LayoutAnimation.configureNext({ duration: RESIZE_MOVE_MS, update: { type: 'easeInEaseOut' } });
      }
    });
    return () => subscription.remove();
  }, [reduceMotion, opacity]);

  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[styles.fill, fade]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
