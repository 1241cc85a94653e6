import type { Store } from './store';
import type { Tokens } from './tokens';

/** What every family of calls works with. */
export interface Service {
  /** The one address of app, API and files, without a slash at its end. */
  url: string;
  store: Store;
  tokens: Tokens;
  /** Milliseconds; a test may set this clock. */
  now(): number;
}

export function timeText(milliseconds: number): string {
  return new Date(milliseconds).toISOString();
}
