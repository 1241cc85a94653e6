import type { Page } from '@playwright/test';
import type { Picture } from './picture';

export const TIME: readonly Picture[] = [
  { name: 'timer', path: '/timer', student: 'demo' },
  { name: 'timer-running', path: '/timer', student: 'demo', before: startTimer },
  { name: 'timer-lengths', path: '/timer', student: 'demo', before: openLengths },
  { name: 'timer-own-length', path: '/timer', student: 'demo', before: typeLength },
  { name: 'schedule', path: '/schedule', student: 'demo', before: chooseTuesday },
  { name: 'schedule-editing', path: '/schedule', student: 'demo', before: editSchedule },
  { name: 'schedule-class', path: '/schedule', student: 'demo', before: mistypeTime },
];

async function startTimer(page: Page) {
  await page.getByRole('button', { name: /^(Start|Avvia)$/ }).click();
  await page.waitForTimeout(1500);
}

/** A day that looks the same whenever the pictures are taken. */
async function chooseTuesday(page: Page) {
  await page.getByRole('button', { name: /^(Tue|Mar)$/ }).click();
  await page.getByText(/^(1st Class|1ª lezione)/).waitFor();
}

async function editSchedule(page: Page) {
  await chooseTuesday(page);
  await page.getByRole('button', { name: /^(Edit schedule|Modifica l'orario)$/ }).click();
}

async function mistypeTime(page: Page) {
  await editSchedule(page);
  await page
    .getByRole('button', { name: /^(Edit|Modifica) / })
    .nth(1)
    .click();
  await page.waitForTimeout(500);
  await page.getByRole('textbox').nth(1).fill('25:00');
  await page.getByRole('button', { name: /^(Save Changes|Salva modifiche)$/ }).click();
}

async function openLengths(page: Page) {
  await page.getByRole('button', { name: /^(Choose focus|Scegli la durata)/ }).click();
  await page.waitForTimeout(400);
}

async function typeLength(page: Page) {
  await openLengths(page);
  await page.getByRole('button', { name: /^(Custom duration|Durata personalizzata)$/ }).click();
  await page.getByRole('textbox').first().fill('50');
}
