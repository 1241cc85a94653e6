import { createHash, createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { StudentData } from './records';
import type { Store } from './store';

const LIFE_SECONDS = 3600;

export interface Session {
  access_token: string;
  token_type: 'bearer';
  expires_in: number;
  /** Seconds since the epoch. */
  expires_at: number;
  refresh_token: string;
  user: { id: string; aud: string; role: string; email: string };
}

export interface Tokens {
  /** Opens a session: a new access token and a new refresh token. */
  issue(student: StudentData): Session;
  /** The student an access token belongs to, or null when it is damaged, expired or no longer accepted. */
  owner(accessToken: string): StudentData | null;
  refuseAllIssued(): void;
}

export function createTokens(store: Store): Tokens {
  /** Each token carries a number higher than the last one's, also after a restart. */
  let lastNumber = Date.now() * 1000;
  let refusedUpTo = 0;

  const sign = (text: string) => createHmac('sha256', store.key).update(text).digest('base64url');

  return {
    issue(student) {
      const { id, email } = student.account;
      // The machine's own time on purpose: a test that moves the service's clock doesn't mean to end sessions.
      const now = Math.floor(Date.now() / 1000);
      lastNumber += 1;
      const claims = {
        sub: id,
        aud: 'authenticated',
        role: 'authenticated',
        email,
        iat: now,
        exp: now + LIFE_SECONDS,
        number: lastNumber,
      };
      const signed = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
      const refreshToken = randomBytes(24).toString('base64url');
      student.refreshTokens.push({ hash: refreshTokenHash(refreshToken), spent: false });
      student.refreshTokens.splice(0, student.refreshTokens.length - 200);
      store.save(student);
      return {
        access_token: `${signed}.${sign(signed)}`,
        token_type: 'bearer',
        expires_in: LIFE_SECONDS,
        expires_at: claims.exp,
        refresh_token: refreshToken,
        user: { id, aud: 'authenticated', role: 'authenticated', email },
      };
    },
    owner(accessToken) {
      const [header = '', payload = '', signature = ''] = accessToken.split('.');
      if (!sameText(signature, sign(`${header}.${payload}`))) return null;
      const claims = JSON.parse(Buffer.from(payload, 'base64url').toString('utf8')) as {
        sub: string;
        exp: number;
        number: number;
      };
      if (claims.exp * 1000 <= Date.now() || claims.number <= refusedUpTo) return null;
      return store.students.get(claims.sub) ?? null;
    },
    refuseAllIssued() {
      refusedUpTo = lastNumber;
    },
  };
}

export function refreshTokenHash(token: string): string {
  return createHash('sha256').update(token).digest('base64url');
}

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('base64url')}.${scryptSync(password, salt, 32).toString('base64url')}`;
}

export function passwordFits(password: string, hash: string): boolean {
  const [salt = '', expected = ''] = hash.split('.');
  return sameText(scryptSync(password, Buffer.from(salt, 'base64url'), 32).toString('base64url'), expected);
}

export function sameText(one: string, other: string): boolean {
  const [a, b] = [Buffer.from(one), Buffer.from(other)];
  return a.length === b.length && timingSafeEqual(a, b);
}

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}
