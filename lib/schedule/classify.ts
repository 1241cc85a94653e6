import { ApiError } from '../backend/errors';

/** "unsupported": the backend lacks the call. "refused": it won't take this data. "deferred": worth another try. */
export type SyncFailure = 'unsupported' | 'refused' | 'deferred';

/** What a failed call of a sync means for the data that was to be sent. */
export function classify(error: unknown): SyncFailure {
  if (!(error instanceof ApiError)) return 'deferred';
  const { status } = error;
  if (status === 404 || status === 405 || status === 501) return 'unsupported';
  const mayPass = status === 401 || status === 408 || status === 429;
  return status >= 400 && status <= 499 && !mayPass ? 'refused' : 'deferred';
}
