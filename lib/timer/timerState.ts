import { t } from '@/i18n';
import { anchorFor, fmt, secondsElapsed, secondsLeft } from './timerClock';
import type { TimerFigures } from './timerFace';

export type TimerMode = TimerFigures['timerMode'];

/** The two modes keep their figures apart: a paused run outlasts a look at the other mode. Only the shown mode runs. */
export interface TimerState extends TimerFigures {
  /** A countdown that ends may be heard. */
  soundOn: boolean;
  isTimeSelectorOpen: boolean;
  /** When the countdown reaches zero. Only while it runs, and afterwards while it stands at zero, finished. */
  endsAt: number | null;
  /** When the stopwatch stood at zero. Only while it runs. */
  zeroAt: number | null;
}

export const UNTOUCHED_TIMER: TimerState = {
  timerMode: 'pomo',
  selectedDuration: 1500,
  timeLeft: 1500,
  elapsed: 0,
  isActive: false,
  soundOn: true,
  isTimeSelectorOpen: false,
  endsAt: null,
  zeroAt: null,
};

/**
 * The state as the clock has it now: the very same one unless another second shows. A clock that was set back would make
 * a figure run backwards, so the run goes on from where it stood.
 */
export function caughtUp(state: TimerState, now: number): TimerState {
  const { timerMode, isActive, timeLeft, elapsed, endsAt, zeroAt } = state;
  if (!isActive) return state;
  if (timerMode === 'stopwatch') {
    const passed = secondsElapsed(zeroAt ?? now, now);
    if (passed === elapsed) return state;
    if (passed < elapsed) return { ...state, zeroAt: anchorFor('stopwatch', elapsed, now) };
    return { ...state, elapsed: passed };
  }
  const left = secondsLeft(endsAt ?? now, now);
  if (left <= 0) return { ...state, timeLeft: 0, isActive: false };
  if (left === timeLeft) return state;
  if (left > timeLeft) return { ...state, endsAt: anchorFor('pomo', timeLeft, now) };
  return { ...state, timeLeft: left };
}

/** A countdown that turns out to be past its end is finished, not paused. */
export function paused(state: TimerState, now: number): TimerState {
  const shown = caughtUp(state, now);
  if (!shown.isActive) return shown;
  return shown.timerMode === 'stopwatch'
    ? { ...shown, isActive: false, zeroAt: null }
    : { ...shown, isActive: false, endsAt: null };
}

export function toggled(state: TimerState, now: number): TimerState {
  if (state.isActive) return paused(state, now);
  if (state.timerMode === 'stopwatch') {
    return { ...state, isActive: true, zeroAt: anchorFor('stopwatch', state.elapsed, now) };
  }
  const timeLeft = state.timeLeft > 0 ? state.timeLeft : state.selectedDuration;
  return { ...state, timeLeft, isActive: true, endsAt: anchorFor('pomo', timeLeft, now) };
}

export const backAtStart = (state: TimerState): TimerState =>
  state.timerMode === 'stopwatch'
    ? { ...state, elapsed: 0, isActive: false, zeroAt: null }
    : { ...state, timeLeft: state.selectedDuration, isActive: false, endsAt: null };

export const inMode = (state: TimerState, timerMode: TimerMode, now: number): TimerState => ({
  ...paused(state, now),
  timerMode,
});

/** Choosing a length also stops what runs: the countdown stands ready at its new start. */
export const withDuration = (state: TimerState, seconds: number, now: number): TimerState => ({
  ...(state.timerMode === 'stopwatch' ? paused(state, now) : state),
  timerMode: 'pomo',
  selectedDuration: seconds,
  timeLeft: seconds,
  isActive: false,
  endsAt: null,
});

/** How long the countdown has run so far. */
export const countdownRun = ({ selectedDuration, timeLeft }: TimerFigures): number =>
  selectedDuration - timeLeft;

export const isFinished = ({ timerMode, timeLeft, isActive, endsAt }: TimerState): boolean =>
  timerMode === 'pomo' && timeLeft === 0 && !isActive && endsAt !== null;

/** What a switch to the other mode has to tell: that it paused a running one, and where. */
export function switchNotice(state: TimerFigures, target: TimerMode): string | null {
  const { timerMode, isActive, elapsed, timeLeft } = state;
  if (!isActive || timerMode === target) return null;
  return timerMode === 'stopwatch'
    ? t('timer.stopwatch_paused_at', { time: fmt(elapsed) })
    : t('timer.pomodoro_paused_at', { time: fmt(timeLeft) });
}
