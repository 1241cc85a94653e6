/** What the service keeps of each student. Times are ISO 8601 texts in UTC unless a field says otherwise. */
export interface StudentData {
  account: Account;
  /** Refresh tokens that can still buy a new pair, as hashes. */
  refreshTokens: RefreshToken[];
  recovery: { code: string; expires_at: string } | null;
  subjects: SubjectRecord[];
  /** Trashed topics stay here, with `trashed_at` set. */
  topics: TopicRecord[];
  threads: ThreadRecord[];
  schedule: { updated_at: string | null; week: Week };
  focusSessions: FocusSession[];
}

export interface Account {
  id: string;
  email: string;
  passwordHash: string;
  confirmed: boolean;
  /** The last part of the link in the newest confirmation mail. */
  confirmation?: string;
  /** False until the student has given birth month and country and accepted the terms. */
  finished: boolean;
  birth: { month: number; year: number } | null;
  country: string | null;
  /** The last version of the discover stories this account has seen. */
  discoverSeen: number | null;
  created_at: string;
}

export interface RefreshToken {
  hash: string;
  /** A spent token is kept, so that a second use is told from an unknown token. */
  spent: boolean;
}

/** A subject exactly as it travels. */
export interface SubjectRecord {
  id: string;
  name: string;
  color: string;
  isCustom: boolean;
  /** Milliseconds; decides which device's change wins. */
  clientUpdatedAt: number;
  icon?: string;
  /** Milliseconds; its presence makes the record a tombstone, which is kept for good. */
  deletedAt?: number;
}

export const QUICK_NOTES = '__quick_notes__';
export const UNNAMED_TOPIC = 'New topic';

export interface TopicRecord {
  id: number;
  subject_id: string;
  title: string;
  is_pinned: boolean;
  created_at: string;
  updated_at: string;
  trashed_at: string | null;
}

export const SKILLS = [
  'balanced',
  'socratic',
  'step_by_step',
  'quick',
  'oral_exam',
  'simple',
  'homework_check',
] as const;
export type Skill = (typeof SKILLS)[number];

export interface ThreadRecord {
  id: number;
  topic_id: number;
  title: string | null;
  skill: Skill;
  created_at: string;
  /** Oldest first. */
  messages: MessageRecord[];
}

export interface MessageRecord {
  id: number;
  role: 'user' | 'assistant' | 'system';
  content: string;
  created_at: string;
  /** "chat" when typed, "speak" for a line of a voice conversation, "recording" for a lesson. */
  source: string;
  mode?: 'fast' | 'expert';
  quote?: string;
  interrupted?: boolean;
}

export const DAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;
export type Day = (typeof DAYS)[number];
export type Week = Record<Day, ScheduledClass[]>;

export interface ScheduledClass {
  id: string;
  subject: string;
  /** "HH:MM", or empty for a class without a time. */
  time: string;
  room: string;
  color: string;
}

export interface FocusSession {
  id: number;
  mode: string;
  duration_seconds: number;
  completed: boolean;
  created_at: string;
}

export function emptyWeek(): Week {
  return { mon: [], tue: [], wed: [], thu: [], fri: [], sat: [], sun: [] };
}

export function newStudent(account: Account): StudentData {
  return {
    account,
    refreshTokens: [],
    recovery: null,
    subjects: [],
    topics: [],
    threads: [],
    schedule: { updated_at: null, week: emptyWeek() },
    focusSessions: [],
  };
}
