import type { Calls } from './calls';

const LIMITS = {
  upload: 20,
  transcribe: 7200,
  chat_fast: 60,
  chat_expert: 15,
  audio_summary: 2,
  speak_seconds: 1800,
  quiz: 10,
  flashcards: 10,
  full_summary: 5,
  concept_map: 5,
} as const;

export const planCalls: Calls = {
  'GET /me/plan': () => ({
    plan: 'student',
    period: 'day',
    limits: LIMITS,
    usage_today: Object.fromEntries(Object.keys(LIMITS).map((metric) => [metric, 0])),
    weekly_metrics: [],
    resets_at: null,
    uploads_per_chat: 10,
    pdf_max_pages: 300,
  }),
};
