// A recorded lesson and a live conversation need the same microphone.

import { t } from '@/i18n';
import type { CapturePhase } from '../parts/captureRules';
import type { PillPhase } from './recordingPill';

export const MIC_BUSY_TITLE = () => t('chatrec.mic_busy_title');
export const RECORD_BLOCKED_BY_SPEAK = () => t('chatrec.record_blocked_by_speak');
export const SPEAK_BLOCKED_BY_RECORDING = () => t('chatrec.speak_blocked_by_recording');
export const RECORD_CHIP_RECORDING = () => t('chatrec.chip_recording');

export const recordingHoldsMic = (phase: PillPhase): boolean => phase === 'recording' || phase === 'paused';
export const recordChipRecording = recordingHoldsMic;

export type RecordChipAction = { kind: 'start' | 'running' } | { kind: 'blocked'; reason: string };

/** What a press of the chat's record chip does. */
export function recordChipAction(phase: CapturePhase, speakActive: boolean): RecordChipAction {
  if (speakActive) return { kind: 'blocked', reason: RECORD_BLOCKED_BY_SPEAK() };
  return { kind: recordingHoldsMic(phase) ? 'running' : 'start' };
}

/** Why nobody can talk with Quolo now; null when they can. */
export const speakBlockedByRecording = (phase: CapturePhase): string | null =>
  recordingHoldsMic(phase) ? SPEAK_BLOCKED_BY_RECORDING() : null;
