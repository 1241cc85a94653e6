import type { Page } from '@playwright/test';
import type { Backend } from '../../dev-backend';
import type { Picture } from './picture';
import { openChat } from './steps';

export const TOPICS: readonly Picture[] = [
  { name: 'topics', path: '/library', student: 'demo', before: openTopics },
  { name: 'topic-menu', path: '/library', student: 'demo', before: holdTopic },
  { name: 'topic-edit', path: '/library', student: 'demo', before: editTopic },
  { name: 'subject-edit', path: '/library', student: 'demo', before: editSubject },
];

async function openTopics(page: Page, backend: Backend) {
  await openChat(page, backend);
  const title = page.getByRole('button', { name: /(change topic|cambia argomento)$/ });
  if (await title.isVisible()) await title.click();
  await page.getByRole('button', { name: 'Pendulum lab report' }).waitFor();
  await page.waitForTimeout(600);
}

async function holdTopic(page: Page, backend: Backend) {
  await openTopics(page, backend);
  await page.getByRole('button', { name: 'Pendulum lab report' }).hover();
  await page.mouse.down();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).waitFor();
  await page.waitForTimeout(300); // the menu has opened
}

async function editTopic(page: Page, backend: Backend) {
  await holdTopic(page, backend);
  await page.mouse.up();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).click();
}

async function editSubject(page: Page, backend: Backend) {
  await openTopics(page, backend);
  await page.getByRole('button', { name: /^(Edit subject|Modifica materia)$/ }).click();
}
