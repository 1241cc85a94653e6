import type { Page } from '@playwright/test';
import { type Backend, DEMO_EMAIL } from '../../dev-backend';
import type { Picture } from './picture';

export const ACCOUNT: readonly Picture[] = [
  { name: 'welcome', path: '/welcome' },
  { name: 'sign-in', path: '/sign-in' },
  { name: 'sign-in-unconfirmed', path: '/sign-in', before: signInUnconfirmed },
  { name: 'sign-up', path: '/sign-up' },
  { name: 'sign-up-countries', path: '/sign-up', before: openCountries },
  { name: 'sign-up-wait', path: '/sign-up', before: signUp },
  { name: 'finish-signup', path: '/finish-signup' },
  { name: 'forgot-password', path: '/forgot-password?email=ada%40example.com' },
  { name: 'forgot-password-code', path: '/forgot-password?email=ada%40example.com', before: mistypeCode },
  { name: 'onboarding-subjects', path: '/onboarding-subjects', before: pickSubjects },
  { name: 'all-set', path: '/all-set?subjects=physics,biology,english,calculus' },
  { name: 'settings', path: '/settings', student: 'demo' },
  { name: 'settings-language', path: '/settings', student: 'demo', before: openLanguages },
  { name: 'easy-reading-off', path: '/easy-reading', student: 'demo' },
  { name: 'easy-reading-on', path: '/easy-reading', student: 'demo', before: turnOnEasyReading },
  { name: 'listening', path: '/easy-reading', student: 'demo', before: openListening },
  { name: 'discover-notebook', path: '/discover', student: 'demo' },
  { name: 'discover-flag', path: '/discover', student: 'demo', before: turnStories(1) },
  { name: 'discover-skills', path: '/discover', student: 'demo', before: turnStories(2) },
  { name: 'discover-connectors', path: '/discover', student: 'demo', before: turnStories(3) },
  { name: 'usage-week', path: '/usage', student: 'demo', before: countBy('week') },
  { name: 'usage-day', path: '/usage', student: 'demo', before: countBy('day') },
];

async function openLanguages(page: Page) {
  await page.getByRole('button', { name: /^(Language|Lingua)/ }).click();
  await page.waitForTimeout(400);
}

async function turnOnEasyReading(page: Page) {
  await page.getByRole('switch').click();
  await page.waitForTimeout(600); // the typefaces
}

async function openListening(page: Page) {
  await page.getByRole('tab').nth(1).click();
}

function turnStories(pages: number) {
  return async (page: Page) => {
    for (let turned = 0; turned < pages; turned += 1) {
      await page.getByRole('button', { name: /^(Next|Avanti)$/ }).click();
      await page.waitForTimeout(100);
    }
  };
}

function countBy(period: 'day' | 'week') {
  return async (page: Page, backend: Backend) => {
    backend.student(DEMO_EMAIL).plan.period = period;
    await page.reload();
    await page.getByRole('listitem').first().waitFor();
  };
}

/** With the address waiting to be confirmed, and another mail just asked for. */
async function signInUnconfirmed(page: Page, backend: Backend) {
  backend.addStudent({ email: 'ada@example.com', password: 'eight-or-more', confirmed: false });
  await page.locator('input').nth(0).fill('ada@example.com');
  await page.locator('input').nth(1).fill('eight-or-more');
  await page.keyboard.press('Enter');
  await page.getByRole('alert').waitFor();
  await page.getByRole('button', { name: /Resend|Invia di nuovo/ }).click();
  await page.getByRole('status').waitFor();
}

async function openCountries(page: Page) {
  await page.getByRole('button', { name: /Country|Paese/ }).click();
}

/** With the account created and its confirmation mail on its way. */
async function signUp(page: Page) {
  const typed = ['ada@example.com', 'eight-or-more', '04', '2008'];
  for (const [place, text] of typed.entries()) await page.locator('input').nth(place).fill(text);
  for (const box of await page.getByRole('checkbox').all()) await box.click({ position: { x: 10, y: 20 } });
  await page.getByRole('button', { name: /Create account|Crea account/ }).click();
  await page.getByRole('status').waitFor();
}

async function pickSubjects(page: Page) {
  for (const place of [0, 3, 4]) await page.getByRole('checkbox').nth(place).click();
}

async function mistypeCode(page: Page) {
  await page.getByRole('button', { name: /Send code|Invia il codice/ }).click();
  await page.getByRole('textbox', { name: /^(Code|Codice)$/ }).fill('123456');
  await page.locator('input[type=password]').fill('eight-or-more');
  await page.getByRole('button', { name: /Save new|Salva la nuova/ }).click();
  await page.getByRole('alert').waitFor();
}
