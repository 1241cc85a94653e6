import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { type Backend, DEMO_EMAIL } from '../../dev-backend';
import { shareFromOutside } from '../../tests/device';

const TITLE = 'Lab sheet: the pendulum';

async function tapPdf(page: Page, backend: Backend) {
  const student = backend.student(DEMO_EMAIL);
  const pdf = student.materials.find(({ title }) => title === TITLE);
  const thread = student.threads.find(({ topic_id }) => topic_id === pdf?.topic_id);
  await page.goto(`/chat?topicId=${thread?.topic_id}&conversationId=${thread?.id}`);
  await page.getByRole('button', { name: /^(Notebook|Quaderno|Study|Studio)$/ }).click();
  await page.getByRole('tab', { name: /^Materi/ }).click();
  await page.getByRole('button', { name: new RegExp(`^${TITLE}`) }).click();
}

export async function readPdf(page: Page, backend: Backend) {
  await tapPdf(page, backend);
  await page.frameLocator('iframe').getByRole('img').nth(1).waitFor({ timeout: 60_000 });
}

export async function failPdf(page: Page, backend: Backend) {
  backend.refuse(/^GET \/files/, 503);
  await tapPdf(page, backend);
  await page.getByRole('alert').waitFor({ timeout: 60_000 });
}

const photo = (name: string) => ({
  file: name,
  mime: 'image/png',
  bytes: readFileSync('assets/images/icon.png'),
});

async function seeShare(page: Page) {
  await page.goto('/library');
  // The last chats of the subject come from the backend.
  await page.getByRole('radio').nth(1).waitFor({ timeout: 60_000 });
}

export async function sharePhotos(page: Page, backend: Backend) {
  backend.student(DEMO_EMAIL).plan.period = 'day';
  await shareFromOutside(
    page,
    backend,
    Array.from({ length: 12 }, (_, n) => photo(`Board ${n + 1}.png`)),
  );
  await seeShare(page);
}

export async function shareMixed(page: Page, backend: Backend) {
  await shareFromOutside(page, backend, [
    photo('Board.png'),
    { file: 'Moti.pdf', mime: 'application/pdf', bytes: Buffer.from('%PDF-1.4') },
    { file: 'Book.epub', mime: 'application/epub+zip', bytes: Buffer.from('PK') },
    { url: 'https://www.example.org/pendulum' },
    { text: 'The period grows with the root of the length.' },
  ]);
  await seeShare(page);
}
