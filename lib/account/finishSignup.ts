import { heedAgeRefusal } from '@/lib/backend/account';
import { BelowMinimumAgeError } from '@/lib/backend/errors';
import { authedRequest } from '@/lib/backend/requests';
import { signupIsBlocked } from '@/lib/backend/signupBlock';
import type { BirthEntry } from './birth';
import { deleteAccount } from './deleteAccount';

/** Completes an account that exists without its owner's age, country and consent. */
export async function finishSignup(birth: BirthEntry, country: string): Promise<void> {
  if (await signupIsBlocked()) {
    // An account of somebody who is too young must not stay; when that fails, the refusal is still what to say.
    await deleteAccount().catch(() => {});
    throw new BelowMinimumAgeError();
  }
  await heedAgeRefusal(
    authedRequest('/auth/finish-signup', {
      method: 'POST',
      body: {
        birth_month: birth.month,
        birth_year: birth.year,
        country,
        terms_accepted: true,
        ai_notice_accepted: true,
      },
    }),
  );
}
