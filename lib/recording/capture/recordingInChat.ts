import { t } from '@/i18n';
import { dayMonth } from '@/i18n/dates';
import type { Resource } from '@/lib/backend/materials';
import type { LessonRecordingRef, TopicLesson } from '@/lib/backend/recordings';
import type { CapturePhase } from '../parts/captureRules';
import { meterBarLevel } from './microphoneMeter';

export const MIC_BUSY_TITLE = () => t('chatrec.mic_busy_title');
export const RECORD_BLOCKED_BY_SPEAK = () => t('chatrec.record_blocked_by_speak');
export const SPEAK_BLOCKED_BY_RECORDING = () => t('chatrec.speak_blocked_by_recording');
export const RECORD_CHIP_RECORDING = () => t('chatrec.chip_recording');
export const RECORDING_PILL_NOTE = () => t('chatrec.pill_note');
export const STOP_TITLE = () => t('chatrec.stop_title');
export const STOP_KEEP = () => t('chatrec.stop_keep');
export const STOP_CONFIRM = () => t('chatrec.stop_confirm');
export const LESSON_RECORDING = () => t('chatrec.lesson_recording');
export const LESSON_REMOVED = () => t('chatrec.lesson_removed');
export const LESSON_DELETE_TITLE = () => t('chatrec.delete_title');
export const LESSON_DELETE_MESSAGE = () => t('chatrec.delete_message');
export const TRANSCRIBE_TIMED_OUT = () => ({
  title: t('chatrec.timeout_title'),
  message: t('chatrec.timeout_message'),
});

/** For so long a transcription into a chat is waited for. */
export const TRANSCRIBE_CARD_TIMEOUT_MS = 30 * 60_000;

/** The pill also has words for a lesson that is being saved. */
type PillPhase = CapturePhase | 'saving';

export const recordingHoldsMic = (phase: PillPhase): boolean => phase === 'recording' || phase === 'paused';
export const recordChipRecording = recordingHoldsMic;
export const recordingPillShown = (phase: PillPhase): boolean => phase !== 'idle';

export type RecordChipAction = { kind: 'start' | 'running' } | { kind: 'blocked'; reason: string };

/** What a press of the chat's record chip does. */
export function recordChipAction(phase: CapturePhase, speakActive: boolean): RecordChipAction {
  if (speakActive) return { kind: 'blocked', reason: RECORD_BLOCKED_BY_SPEAK() };
  return { kind: recordingHoldsMic(phase) ? 'running' : 'start' };
}

/** Why nobody can talk with Quolo now; null when they can. */
export const speakBlockedByRecording = (phase: CapturePhase): string | null =>
  recordingHoldsMic(phase) ? SPEAK_BLOCKED_BY_RECORDING() : null;

export function recordingBarLabel(phase: PillPhase): string | null {
  if (phase === 'recording') return t('chatrec.bar_recording');
  if (phase === 'paused') return t('chatrec.bar_paused');
  return phase === 'saving' ? t('common.saving') : null;
}

/** "Recording, 01:23" */
export function recordingPillLabel(phase: Exclude<PillPhase, 'idle'>, clock: string): string {
  const label = recordingBarLabel(phase) ?? '';
  return phase === 'saving' ? label : `${label}, ${clock}`;
}

/** The pill's small picture of the sound. */
export interface PillMeter {
  /** From 0 to 1. Follows the sound with some delay. */
  level: number;
  /** The latest levels, oldest first. */
  bars: readonly number[];
}

export const PILL_BARS = 5;
/** Heights of an empty and of a full bar, in points. */
export const PILL_BAR_MIN = 3;
export const PILL_BAR_MAX = 18;
/** The part of the way that the level goes towards a louder and towards a quieter sound. */
export const PILL_ATTACK = 0.6;
export const PILL_RELEASE = 0.3;
export const PILL_METER_FLAT: PillMeter = { level: 0, bars: Array(PILL_BARS).fill(0) };

export function pillMeterStep({ level, bars }: PillMeter, dbfs: number | null | undefined): PillMeter {
  const target = meterBarLevel(dbfs);
  const next = level + (target - level) * (target > level ? PILL_ATTACK : PILL_RELEASE);
  return { level: next, bars: [...bars.slice(1 - PILL_BARS), next] };
}

export const pillBarHeight = (level: number): number =>
  PILL_BAR_MIN + Math.min(1, Math.max(0, level)) * (PILL_BAR_MAX - PILL_BAR_MIN);

/** "45 s" or "12 min"; null when there is no length to tell. */
export function lessonDuration(seconds: number | null | undefined): string | null {
  if (!seconds || !(seconds > 0)) return null;
  return seconds < 60
    ? t('duration.seconds_short', { n: Math.round(seconds) })
    : t('duration.minutes_short', { n: Math.round(seconds / 60) });
}

/** The backend calls a lesson "Recording 12" in English, whatever the app's language is. */
export function lessonTitle(title: string | null | undefined): string {
  const given = title?.trim();
  if (!given) return LESSON_RECORDING();
  const number = /^Recording (\d+)$/.exec(given)?.[1];
  return number ? t('chatrec.recording_n', { n: number }) : given;
}

const joined = (...parts: readonly (string | null)[]): string => parts.filter(Boolean).join(' · ');

export const recordingCardTitle = (seconds: number | null | undefined): string =>
  joined(LESSON_RECORDING(), lessonDuration(seconds));

export interface RecordingCardState {
  text: string;
  tone: 'muted' | 'busy' | 'failed' | 'ready';
  /** The card offers to transcribe the lesson. */
  action: 'transcribe' | null;
  /** A press opens the lesson. */
  opens: boolean;
}

/** Where a lesson stands. Null is one that was deleted. */
export function recordingCardStatus(
  card: LessonRecordingRef | TopicLesson | null,
  now: {
    /** It is on its way from this phone. */
    uploading: boolean;
    transcribing: boolean;
    /** Why the last transcription failed. */
    failure: string | null;
  },
): RecordingCardState {
  const state = (
    text: string,
    tone: RecordingCardState['tone'],
    opens: boolean,
    action: RecordingCardState['action'] = null,
  ): RecordingCardState => ({ text, tone, action, opens });
  if (!card) return state(t('chatrec.card_deleted'), 'muted', false);
  if (card.trashed) return state(t('chatrec.card_trashed'), 'muted', false);
  if (card.removed) return state(LESSON_REMOVED(), 'muted', true);
  if (now.uploading || card.status === 'processing') return state(t('common.saving'), 'busy', false);
  if (card.status === 'uploading') return state(t('chatrec.card_not_uploaded'), 'failed', false);
  if (card.status !== 'ready') return state(t('chatrec.card_not_saved'), 'failed', false);
  if (card.transcript) return state(t('chatrec.card_ready'), 'ready', true);
  if (now.transcribing) return state(t('add.transcribing'), 'busy', true);
  if (now.failure !== null) return state(now.failure, 'failed', true, 'transcribe');
  return state(t('chatrec.card_not_transcribed'), 'muted', true, 'transcribe');
}

export const transcribeActionLabel = (failed: boolean): string =>
  failed ? t('common.try_again') : t('chatrec.transcribe');

/** "5 Mar · 12 min" */
export function lessonMaterialMeta(createdAt: string, seconds: number | null | undefined): string {
  const created = new Date(createdAt);
  return joined(Number.isNaN(created.getTime()) ? null : dayMonth(created), lessonDuration(seconds));
}

export const lessonMaterialStatus = ({ tone, text }: RecordingCardState): string =>
  tone === 'ready' ? t('chatrec.ready') : text;

/** A row among the materials of a topic. */
export type MaterialEntry =
  { kind: 'resource'; resource: Resource } | { kind: 'lesson'; lesson: TopicLesson };

const createdMs = (entry: MaterialEntry): number => {
  const { created_at } = entry.kind === 'resource' ? entry.resource : entry.lesson;
  const time = Date.parse(created_at);
  return Number.isNaN(time) ? Number.NEGATIVE_INFINITY : time;
};

/** Latest first. What was made from a lesson shows through the lesson's own row. */
export function materialRows(
  resources: readonly Resource[],
  lessons: readonly TopicLesson[],
): MaterialEntry[] {
  const transcripts = new Set(lessons.map(({ transcript }) => transcript?.id));
  const lessonIds = new Set(lessons.map(({ id }) => id));
  const own = resources.filter(
    ({ id, source_recording_id: source }) =>
      !transcripts.has(id) && !(source != null && lessonIds.has(source)),
  );
  const entries: MaterialEntry[] = [
    ...own.map((resource) => ({ kind: 'resource' as const, resource })),
    ...lessons.map((lesson) => ({ kind: 'lesson' as const, lesson })),
  ];
  // Not by subtraction: two times that can't be read would give no order at all.
  return entries.sort((a, b) => Number(createdMs(b) > createdMs(a)) - Number(createdMs(b) < createdMs(a)));
}
