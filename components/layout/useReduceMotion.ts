import { AccessibilityInfo } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useStore } from '@/components/controls/useStore';
import { createStore } from '@/lib/controls/store';

/** Null until the student changes the setting while the app runs. */
const changed = createStore<boolean | null>(null);
AccessibilityInfo.addEventListener('reduceMotionChanged', (reduce) => changed.set(reduce));

/** Whether the student asked the system for less motion. */
export function useReduceMotion(): boolean {
  const atStart = useReducedMotion();
  return useStore(changed) ?? atStart;
}
