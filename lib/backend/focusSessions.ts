import { authedRequest } from './requests';

/** A stretch of focused study, as the timer measured it. */
export interface FocusSession {
  mode: 'pomo' | 'stopwatch';
  duration_seconds: number;
  /** Only a countdown that ran out is complete. */
  completed: boolean;
}

export const recordSession = (session: FocusSession) =>
  authedRequest('/sessions', { method: 'POST', body: session });

export const getSessions = (limit?: number) =>
  authedRequest(limit === undefined ? '/sessions' : `/sessions?limit=${encodeURIComponent(limit)}`);

export const getSessionsSummary = () => authedRequest('/sessions/summary');
