import { expect, test } from 'vitest';
import { t } from '@/i18n';
import {
  AMBIGUOUS_SIGNUP_DETAIL,
  describeResendFailure,
  describeSignInFailure,
  describeSignupFailure,
} from './accountWords';

test('refusals that are known get words of their own, the rest is shown as it came', () => {
  const cases: [shown: string, words: string][] = [
    [describeSignInFailure('Email not confirmed'), t('signin.unconfirmed')],
    [describeSignInFailure('INVALID LOGIN CREDENTIALS (email not confirmed)'), t('signin.unconfirmed')],
    [describeSignInFailure('Invalid login credentials'), t('signin.refused')],
    [describeSignInFailure('Try later'), 'Try later'],
    [describeSignupFailure(404, AMBIGUOUS_SIGNUP_DETAIL), t('signup.not_switched_on')],
    [describeSignupFailure(400, AMBIGUOUS_SIGNUP_DETAIL), t('signup.ambiguous')],
    [describeSignupFailure(400, `${AMBIGUOUS_SIGNUP_DETAIL} `), `${AMBIGUOUS_SIGNUP_DETAIL} `],
    [describeSignupFailure(null, t('api.unreachable')), t('api.unreachable')],
    [describeResendFailure(404, 'Not found'), t('signup.resend_not_switched_on')],
    [describeResendFailure(503, 'Busy'), 'Busy'],
  ];
  for (const [shown, words] of cases) expect(shown).toBe(words);
});
