import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { noteSignupRefusal } from '@/lib/backend/signupBlock';
import { secureStorage } from '@/platform/secureStorage/index.double';
import { finishSignup } from './finishSignup';

const birth = { month: '3', year: '2015' };
let sent: string[];
let refusal: { status: number; body: string };

beforeEach(async () => {
  sent = [];
  secureStorage.reset();
  await secureStorage.setItem('quolo_token', 'token');
  vi.stubGlobal('fetch', async (address: string, { method }: RequestInit) => {
    sent.push(`${method} ${address.slice(address.indexOf('/api') + 4)}`);
    return new Response(refusal.body, { status: refusal.status });
  });
});
afterEach(() => vi.unstubAllGlobals());

test('somebody too young is refused, and their account is deleted when they try again', async () => {
  refusal = { status: 400, body: '{"code":"below_minimum_age"}' };
  await expect(finishSignup(birth, 'IT')).rejects.toMatchObject({
    name: 'BelowMinimumAgeError',
    status: 400,
  });
  // That the deletion fails doesn't change what they are told.
  refusal = { status: 403, body: '{"code":"signup_incomplete"}' };
  await expect(finishSignup(birth, 'IT')).rejects.toMatchObject({
    name: 'BelowMinimumAgeError',
    status: 400,
  });
  expect(sent).toEqual(['POST /auth/finish-signup', 'GET /me', 'DELETE /me']);
});

test('a complete account is never deleted, nor one that nobody can tell about', async () => {
  await noteSignupRefusal();
  refusal = { status: 200, body: '{"email":"ada@example.com"}' };
  await finishSignup(birth, 'IT');
  refusal = { status: 503, body: '{}' };
  await expect(finishSignup(birth, 'IT')).rejects.toMatchObject({ status: 503 });
  expect(sent).toEqual(['GET /me', 'GET /me']);
});
