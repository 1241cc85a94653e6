import { beforeEach, expect, test } from 'vitest';
import { SignedOutError } from '@/lib/backend/errors';
import { authedRequest } from '@/lib/backend/requests';
import { json, noConnection, scriptServices, storeSession, tokenOf } from '@/lib/backend/scriptedServices';
import { secureStorage } from '@/platform/secureStorage/index.double';
import { storage } from '@/platform/storage/index.double';
import { getActiveAccount } from './activeAccount';
import { deleteAccount } from './deleteAccount';
import { signOut } from './signOut';

const services = scriptServices();
const DELETE = 'DELETE /me';

/** What stays on the phone when a student leaves it. */
const ofOthers = { 'quolo_subjects@ben': '[]', quolo_keys_migrated: '1' };

const ofAda = {
  'quolo_subjects@ada': '[]',
  'quolo_last_chat@ada': '{}',
  'quolo_chat_drafts@ada': '{}',
};

const ofThePhone = {
  'quolo:language': 'it',
  quolo_chat_split_panel: 'hidden',
  quolo_chat_sidebar: 'hidden',
  'quolo:last_chat_tip': 'photo',
  'quolo:speak_barge_in': '0',
  'quolo:speak_notice_seen': '1',
  'quolo:lesson_speed': '2',
  'quolo:summary_speed': '2',
  'quolo:read_speed': '2',
  'quolo:read_voice_hint': '1',
  'quolo:read_voice_kind': 'phone',
  'quolo:easy_reading': '{}',
  'quolo:access_tab': 'listening',
  'quolo:map_ground': 'plain',
  'quolo:map_hint_seen': '1',
  'quolo:map_style': 'mind',
};

let token: string;

beforeEach(() => {
  token = tokenOf('ada', -60);
  storeSession(token, 'ada-1', 'ada');
  for (const [key, value] of Object.entries({ ...ofOthers, ...ofAda, ...ofThePhone }))
    storage.values.set(key, value);
});

const phone = () => ({ ...Object.fromEntries(secureStorage.values), ...Object.fromEntries(storage.values) });

test('a sign-out ends the session and takes the unsent words, and leaves the rest for the next time', async () => {
  await signOut();
  expect(phone()).toEqual({ ...ofOthers, ...ofThePhone, 'quolo_subjects@ada': '[]', quolo_signed_out: '1' });
  expect(await getActiveAccount()).toBeNull();
});

test.each([
  ['quolo_signed_out', true],
  ['quolo_supabase_refresh_token', true],
  ['quolo_token', true],
  ['quolo_account', true],
  ['quolo_last_chat@ada', false],
  ['quolo_chat_drafts@ada', false],
])('a sign-out that fails at %s takes every other step', async (key, reported) => {
  const fail = (operation: string, changed: string) => {
    if (operation !== 'get' && changed === key) throw new Error(`no ${key}`);
  };
  secureStorage.before = fail;
  storage.before = fail;
  if (reported) await expect(signOut()).rejects.toThrow(`no ${key}`);
  else await signOut();
  const left = new Set(Object.keys(phone()));
  const expected = new Set(
    Object.keys({ ...ofOthers, ...ofThePhone, 'quolo_subjects@ada': 1, quolo_signed_out: 1 }),
  );
  if (key === 'quolo_signed_out') expected.delete(key);
  else expected.add(key);
  expect(left).toEqual(expected);
  expect(await getActiveAccount()).toBeNull();
});

test.each([
  [
    'a full answer',
    () => json({ deleted: true, auth_deleted: false }),
    { deleted: true, authDeleted: false },
  ],
  ['an answer that nobody can read', () => new Response('<html>'), { deleted: false, authDeleted: false }],
])('an accepted deletion with %s wipes the phone', async (_, answer, result) => {
  services.answers[DELETE] = answer;
  // One preference that can't be removed keeps none of the others.
  storage.before = (operation, key) => {
    if (operation === 'remove' && key === 'quolo:language') throw new Error('disk');
  };
  expect(await deleteAccount()).toEqual(result);
  expect(services.seen).toEqual([{ call: DELETE, token, body: undefined }]);
  expect(phone()).toEqual({ ...ofOthers, quolo_signed_out: '1', 'quolo:language': 'it' });
  await expect(authedRequest('/topics')).rejects.toBeInstanceOf(SignedOutError);
});

test.each([
  ['nobody answers', noConnection, { name: 'BackendUnreachableError' }],
  ['the session is refused', () => json({ detail: 'Expired' }, 401), { status: 401, message: 'Expired' }],
  [
    'the backend says that it deleted nothing',
    () => json({ deleted: false }),
    { message: 'Please try again.' },
  ],
])('the phone keeps everything when %s', async (_, answer, failure) => {
  services.answers[DELETE] = answer;
  const before = phone();
  await expect(deleteAccount()).rejects.toMatchObject(failure);
  expect(phone()).toEqual(before);
  expect(services.seen).toHaveLength(1);
});

test('without a session there is no account to delete', async () => {
  secureStorage.values.clear();
  await expect(deleteAccount()).rejects.toThrow('there is no account to delete');
  expect(services.seen).toEqual([]);
});
