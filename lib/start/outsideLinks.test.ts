import { expect, it } from 'vitest';
import { redirectSystemPath } from './outsideLinks';

it.each([
  'quolo://share-inbox?id=1790000000000-0a1b2c3d',
  '/share-inbox',
  ' Share-Inbox ',
  'quolo://google/done?code=c&state=s',
  'quolo://notion/done?error=denied',
])('%s opens no screen, and starts an app that was closed as ever', (path) => {
  expect(redirectSystemPath({ path, initial: false })).toBeNull();
  expect(redirectSystemPath({ path, initial: true })).toBe('/');
});

it('leaves other links alone', () => {
  for (const path of ['quolo://share-inboxes', '/chat?x=share-inbox', '']) {
    expect(redirectSystemPath({ path, initial: true })).toBe(path);
  }
});
