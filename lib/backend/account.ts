import { noteAccount } from '@/lib/account/activeAccount';
import type { BirthEntry } from '@/lib/account/birth';
import { planMemo } from '@/lib/usage/planMemo';
import type { PlanUsage } from '@/lib/usage/planUsage';
import { BelowMinimumAgeError } from './errors';
import { authedRequest, unauthedPost } from './requests';
import { noteSignupRefusal, signupIsBlocked } from './signupBlock';

export interface SignUpResult {
  created: boolean;
  /** The confirmation e-mail is on its way. */
  confirmationSent: boolean;
}

export interface AccountInfo {
  email: string;
  /** The newest Discover stories that the account has seen. */
  discover_seen?: number;
}

/** The newest test build. The update check reads it field by field. */
export interface BetaRelease {
  version_code?: unknown;
  version?: unknown;
  url?: unknown;
}

/** Notes an age refusal on this phone, so that another date of birth can't be tried straight away. */
export async function heedAgeRefusal<Result>(request: Promise<Result>): Promise<Result> {
  try {
    return await request;
  } catch (error) {
    if (error instanceof BelowMinimumAgeError) await noteSignupRefusal();
    throw error;
  }
}

/** `country` is a two-letter code. */
export async function signUp(
  email: string,
  password: string,
  birth: BirthEntry,
  country: string,
): Promise<SignUpResult> {
  if (await signupIsBlocked()) throw new BelowMinimumAgeError();
  const reply = await heedAgeRefusal(
    unauthedPost<{ created?: unknown; confirmation_sent?: unknown }>('/auth/signup', {
      email,
      password,
      birth_month: birth.month,
      birth_year: birth.year,
      country,
      ai_notice_accepted: true,
    }),
  );
  return { created: reply?.created === true, confirmationSent: reply?.confirmation_sent === true };
}

export async function resendConfirmation(email: string): Promise<void> {
  await unauthedPost('/auth/resend-confirmation', { email });
}

export const getMe = () => authedRequest<AccountInfo>('/me');

export async function markDiscoverSeen(version: number): Promise<void> {
  await authedRequest('/me/discover', { method: 'PUT', body: { version } });
}

export async function getMyPlan(): Promise<PlanUsage> {
  const sameAccount = noteAccount();
  const usage = await authedRequest<PlanUsage>('/me/plan');
  planMemo.note(usage, sameAccount);
  return usage;
}

export const getBetaLatest = () => authedRequest<BetaRelease>('/beta/latest');
