import { randomInt } from 'node:crypto';
import { emailOf, SHORTEST_PASSWORD, sendMail } from './accounts';
import { Refusal } from './calls';
import { fieldsOf, textOf } from './requestFields';
import { type Service, timeText } from './service';
import { hashPassword, passwordFits, refreshTokenHash, sameText } from './tokens';

const CODE_LIFE = 60 * 60 * 1000;

export interface SignInRequest {
  service: Service;
  query: URLSearchParams;
  body: unknown;
  /** The bearer token, empty when there is none. */
  bearer: string;
}

function refusal(status: number, code: string, message: string): Refusal {
  return new Refusal(status, { code, error_code: code, message, msg: message });
}

/** The requests of the sign-in service, below `/auth/v1`. */
export const signInRequests: Record<string, (request: SignInRequest) => unknown> = {
  'POST /token': ({ service, query, body }) => {
    const fields = fieldsOf(body);
    const grant = query.get('grant_type');
    if (grant === 'password') {
      const student = service.store.byEmail(textOf(fields, 'email'));
      if (!student || !passwordFits(textOf(fields, 'password'), student.account.passwordHash)) {
        throw refusal(400, 'invalid_credentials', 'Invalid login credentials');
      }
      if (!student.account.confirmed) throw refusal(400, 'email_not_confirmed', 'Email not confirmed');
      return service.tokens.issue(student);
    }
    if (grant === 'refresh_token') {
      const hash = refreshTokenHash(textOf(fields, 'refresh_token'));
      for (const student of service.store.students.values()) {
        const token = student.refreshTokens.find((candidate) => candidate.hash === hash);
        if (!token) continue;
        if (token.spent) {
          throw refusal(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
        }
        token.spent = true;
        return service.tokens.issue(student);
      }
      throw refusal(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    }
    throw refusal(400, 'unsupported_grant_type', 'This sign-in is not supported.');
  },

  'POST /recover': ({ service, body }) => {
    const fields = fieldsOf(body);
    let email: string;
    try {
      email = emailOf(fields);
    } catch {
      throw refusal(400, 'validation_failed', 'Unable to validate email address: invalid format');
    }
    const student = service.store.byEmail(email);
    if (student) {
      const code = String(randomInt(100_000, 1_000_000));
      student.recovery = { code, expires_at: timeText(service.now() + CODE_LIFE) };
      service.store.save(student);
      sendMail(service, {
        to: email,
        subject: 'Your code for a new Quolo password',
        text: `Your code is ${code}. It works for an hour.`,
        code,
      });
    }
    // The same answer for an unknown address, so that nobody learns who has an account.
    return {};
  },

  'POST /verify': ({ service, body }) => {
    const fields = fieldsOf(body);
    const student = service.store.byEmail(textOf(fields, 'email'));
    const recovery = student?.recovery;
    if (
      !student ||
      !recovery ||
      fields.type !== 'recovery' ||
      !sameText(recovery.code, textOf(fields, 'token').trim()) ||
      Date.parse(recovery.expires_at) <= service.now()
    ) {
      throw refusal(403, 'otp_expired', 'Token has expired or is invalid');
    }
    student.recovery = null;
    // Whoever can read the mail owns the address.
    student.account.confirmed = true;
    return service.tokens.issue(student);
  },

  'PUT /user': ({ service, body, bearer }) => {
    const student = service.tokens.owner(bearer);
    if (!student) throw refusal(401, 'bad_jwt', 'Invalid token: token is expired or malformed');
    const password = textOf(fieldsOf(body), 'password', 200);
    if (password.length < SHORTEST_PASSWORD) {
      throw refusal(422, 'weak_password', `Password should be at least ${SHORTEST_PASSWORD} characters.`);
    }
    if (passwordFits(password, student.account.passwordHash)) {
      throw refusal(422, 'same_password', 'New password should be different from the old password.');
    }
    student.account.passwordHash = hashPassword(password);
    service.store.save(student);
    const { id, email } = student.account;
    return { id, email, aud: 'authenticated', role: 'authenticated' };
  },
};
