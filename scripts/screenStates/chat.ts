import type { Page } from '@playwright/test';
import type { Backend } from '../../dev-backend';
import { withVoice } from '../../tests/device';
import type { Picture } from './picture';
import { ask, openChat, openSubject, questionField } from './steps';

export const CHAT: readonly Picture[] = [
  { name: 'chat-new', path: '/library', student: 'demo', before: openSubject },
  { name: 'chat', path: '/library', student: 'demo', before: openChat },
  { name: 'chat-long-message', path: '/library', student: 'demo', before: writeLongMessage },
  { name: 'chat-quote', path: '/library', student: 'demo', before: holdPassage },
  { name: 'chat-mode-toast', path: '/library', student: 'demo', before: chooseExpert },
  { name: 'chat-limit', path: '/library', student: 'demo', before: reachLimit },
  { name: 'chat-skills', path: '/library', student: 'demo', before: openSkills },
  { name: 'chat-failures', path: '/library', student: 'demo', before: failToAsk },
  { name: 'chat-reading', path: '/library', student: 'demo', before: askAboutFile },
  { name: 'chat-aloud', path: '/library', student: 'demo', before: listenToAnswer },
  { name: 'chat-speak', path: '/library', student: 'demo', before: talkWithTutor },
  { name: 'chat-report', path: '/library', student: 'demo', before: reportAnswer },
];

async function listenToAnswer(page: Page, backend: Backend) {
  await withVoice(page.context());
  await openChat(page, backend);
  await page
    .getByRole('button', { name: /^(Read aloud|Leggi ad alta voce)$/ })
    .last()
    .click();
  await page.waitForTimeout(1500);
}

async function talkWithTutor(page: Page) {
  await openSubject(page);
  await page.getByRole('button', { name: 'Speak', exact: true }).click();
  await page.getByRole('button', { name: /^(Tap to interrupt|Interrompi)$/ }).waitFor();
  await page.waitForTimeout(1500);
}

async function writeLongMessage(page: Page, backend: Backend) {
  await openChat(page, backend);
  const lines = Array.from({ length: 8 }, (_, line) => `${line + 1}. m·a = m·g·sin α`);
  await questionField(page).fill(lines.join('\n'));
}

async function holdPassage(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page
    .getByText(/^(Put a book|Metti un libro)/)
    .last()
    .click({ delay: 700 });
  await page.getByRole('button', { name: /^(Ask Quolo|Chiedi a Quolo)/ }).click();
  await page.waitForTimeout(500); // the field takes the focus
}

async function chooseExpert(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page.getByRole('radio').last().click();
}

async function reachLimit(page: Page, backend: Backend) {
  await openChat(page, backend);
  await ask(page, 'And with a lighter crate? #429');
  await page
    .getByRole('button', { name: /^(See usage|Vedi)/ })
    .first()
    .waitFor();
  await page.waitForTimeout(600);
}

async function openSkills(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page.getByRole('button', { name: /^(Skill|Stile|Abilità)/ }).click();
  await page.waitForTimeout(500);
}

async function failToAsk(page: Page, backend: Backend) {
  await openChat(page, backend);
  for (const question of ['And with more friction? #500', 'What does my file say of it? #409unread']) {
    await ask(page, question);
    await page.waitForTimeout(1000);
  }
}

async function askAboutFile(page: Page, backend: Backend) {
  await openChat(page, backend);
  await ask(page, 'What does my file say of it? #409');
  await page.getByRole('progressbar').waitFor();
  await page.waitForTimeout(800); // the question rises to the top
}

async function reportAnswer(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page
    .getByRole('button', { name: /^(More|Altro)$/ })
    .last()
    .click();
  await page.getByRole('button', { name: /^(Report|Segnala)$/ }).click();
  await page.getByRole('dialog').getByRole('radio').nth(3).click();
}
