import { type CatalogueKey, t } from '@/i18n';
import { formatDuration, wholeSeconds } from './recordingWords';

/** What the recorder is doing, as its card in the library and the recordings page show it. */
export const RECORDER_CELL_STATES = ['recording', 'paused', 'listening', 'idle'] as const;
export type RecorderCellState = (typeof RECORDER_CELL_STATES)[number];

export interface RecorderCellInput {
  isRecording: boolean;
  isPaused: boolean;
  recordedSeconds: number;
  /** A lesson is playing. */
  isListening: boolean;
  /** Where in the lesson. */
  positionSeconds: number;
}

export interface RecorderCell {
  state: RecorderCellState;
  label: string;
  seconds: number;
  /** Drawn in the recording colour. */
  tinted: boolean;
}

export const RECORDER_CELL_LABELS: Readonly<Record<RecorderCellState, CatalogueKey>> = {
  recording: 'rec.cell_recording',
  paused: 'rec.cell_paused',
  listening: 'rec.cell_listening',
  idle: 'rec.cell_idle',
};

export function recorderCellState(
  input: Pick<RecorderCellInput, 'isRecording' | 'isPaused' | 'isListening'>,
): RecorderCellState {
  if (input.isRecording) return 'recording';
  if (input.isPaused) return 'paused';
  return input.isListening ? 'listening' : 'idle';
}

const capturing = (state: RecorderCellState): boolean => state === 'recording' || state === 'paused';

export function recorderCell(input: RecorderCellInput): RecorderCell {
  const state = recorderCellState(input);
  const seconds = capturing(state)
    ? input.recordedSeconds
    : state === 'listening'
      ? input.positionSeconds
      : 0;
  return {
    state,
    label: t(RECORDER_CELL_LABELS[state]),
    seconds: Number.isFinite(seconds) && seconds > 0 ? seconds : 0,
    tinted: state !== 'idle',
  };
}

/** "05:09", from one hour on "1:05:09" */
export const recorderCellClock = (seconds: number): string =>
  (wholeSeconds(seconds) < 600 ? '0' : '') + formatDuration(seconds);

export const canStartRecording = (state: RecorderCellState): boolean => !capturing(state);
export const canOpenPlayback = (state: RecorderCellState): boolean => !capturing(state);
/** Moments can be marked while a lesson is being recorded. */
export const canHoldFlag = capturing;
