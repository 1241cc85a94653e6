import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { createFocusTimer, type FocusTimer, type TimerNotice } from '@/lib/timer/focusTimer';
import type { TimerState } from '@/lib/timer/timerState';

type TimerContextValue = TimerState &
  FocusTimer['operations'] & { presets: readonly number[]; notice: TimerNotice | null };

const TimerContext = createContext<TimerContextValue | null>(null);

/** Keeps the app's one timer going, whatever screen shows. */
export function TimerProvider({ children }: { children: ReactNode }) {
  const [timer] = useState(createFocusTimer);
  useEffect(() => timer.start(), [timer]);
  const state = useStore(timer.state);
  const presets = useStore(timer.presets);
  const notice = useStore(timer.notice);
  const value = useMemo(
    () => ({ ...state, ...timer.operations, presets, notice }),
    [state, timer, presets, notice],
  );
  return <TimerContext value={value}>{children}</TimerContext>;
}

/** Draws again with every second that a running timer shows. */
export function useTimer(): TimerContextValue {
  const timer = useContext(TimerContext);
  if (!timer) throw new Error('useTimer must be used within a TimerProvider');
  return timer;
}
