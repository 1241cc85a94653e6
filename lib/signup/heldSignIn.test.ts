import { beforeEach, expect, test, vi } from 'vitest';
import { attemptSignIn, clearSignIn, holdSignIn, peekAddress } from './heldSignIn';

beforeEach(() => {
  clearSignIn();
  holdSignIn('ada@example.com', 'secret', () => true);
});

test('a refused sign-in is tried again with the same password, an accepted one is forgotten', async () => {
  const signIn = vi.fn().mockRejectedValueOnce(new Error('Not confirmed')).mockResolvedValue(undefined);
  expect(await attemptSignIn(signIn)).toEqual({ ran: true, signedIn: false, message: 'Not confirmed' });
  expect(await attemptSignIn(signIn)).toEqual({ ran: true, signedIn: true });
  expect(signIn.mock.calls).toEqual([
    ['ada@example.com', 'secret'],
    ['ada@example.com', 'secret'],
  ]);
  expect(await attemptSignIn(signIn)).toEqual({ ran: false, why: 'nothing-held' });
});

test('one attempt runs at a time, and a password dropped meanwhile stays dropped', async () => {
  let refuse = (_error: Error) => {};
  const first = attemptSignIn(() => new Promise((_resolve, reject) => (refuse = reject)));
  expect(await attemptSignIn(async () => {})).toEqual({ ran: false, why: 'already-running' });
  clearSignIn();
  refuse(new Error('Not confirmed'));
  await first;
  expect(peekAddress()).toBeNull();
});

test('an account that is created after its student has left the screen leaves no password behind', () => {
  clearSignIn();
  holdSignIn('ada@example.com', 'secret', () => false);
  expect(peekAddress()).toBeNull();
});
