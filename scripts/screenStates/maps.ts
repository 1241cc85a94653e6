import type { Page } from '@playwright/test';
import { type Backend, DEMO_EMAIL } from '../../dev-backend';
import { untilTouchable } from '../../tests/device';
import type { Picture } from './picture';

export const MAPS: readonly Picture[] = [
  { name: 'chat-maps', path: '/library', student: 'demo', before: makeMaps },
  { name: 'map', path: '/library', student: 'demo', before: openMap('concept') },
  { name: 'map-mind', path: '/library', student: 'demo', before: openMap('mind') },
  { name: 'map-node', path: '/library', student: 'demo', before: openMap('concept', openConcept) },
  { name: 'map-edit', path: '/library', student: 'demo', before: openMap('concept', editConcept) },
  { name: 'map-export', path: '/library', student: 'demo', before: openMap('mind', exportMap) },
  { name: 'map-menu', path: '/library', student: 'demo', before: openMap('concept', openMapMenu) },
  { name: 'map-failed', path: '/library', student: 'demo', before: openMap('failed') },
];

/** Three maps in a chat: one that failed, one that is there, and one that is being made. */
async function makeMaps(page: Page, backend: Backend) {
  const { topics, threads } = backend.student(DEMO_EMAIL);
  const topic = topics.find(({ title }) => title === 'Photosynthesis');
  const thread = threads.find(({ topic_id }) => topic_id === topic?.id);
  const token = backend.signIn(DEMO_EMAIL).access_token;
  for (const [minutes, message] of ['#failed', 'photosynthesis', 'photosynthesis'].entries()) {
    backend.setClock(() => Date.now() + minutes * 60_000);
    await fetch(`${backend.url}/api/chat/concept-map`, {
      method: 'POST',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ topic_id: topic?.id, conversation_id: thread?.id, message, style: 'mind' }),
    });
  }
  const { ready_at: ready = '' } = backend.student(DEMO_EMAIL).practice.at(-1) ?? {};
  backend.setClock(() => Date.parse(ready) - 1);
  await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
  await page.goto(`/chat?topicId=${topic?.id}&conversationId=${thread?.id}`);
  await page.getByRole('button', { name: /(Making the map…|Creo la mappa…)$/ }).waitFor();
  await page.waitForTimeout(1500);
}

/** A map of the demo student's, and what is then done with it. */
function openMap(kind: 'concept' | 'mind' | 'failed', then?: (page: Page) => Promise<void>) {
  return async (page: Page, backend: Backend) => {
    const item = backend.student(DEMO_EMAIL).practice.find((made) => made.kind === 'map');
    if (!item) throw new Error('The demo student has no map.');
    if (kind === 'mind') item.content = JSON.stringify({ ...JSON.parse(item.content), style: 'mind' });
    if (kind === 'failed') item.failure = "Quolo couldn't reach the AI model just now.";
    const place = `item=${item.id}&conversation=1&sub=${encodeURIComponent('Biology · Photosynthesis')}`;
    await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
    await page.goto(`/map?${place}`);
    await untilTouchable(page.getByRole('button', { name: /^(Photosynthesis|Try again|Riprova)$/ }));
    await then?.(page);
    await page.waitForTimeout(700);
  };
}

async function openConcept(page: Page) {
  await page.getByRole('button', { name: 'Chlorophyll' }).click();
}

async function editConcept(page: Page) {
  await page.getByRole('button', { name: /Calvin cycle$/ }).click();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).click();
}

async function exportMap(page: Page) {
  await page.getByRole('button', { name: /^(Export|Esporta)$/ }).click();
}

async function openMapMenu(page: Page) {
  await page.getByRole('button', { name: /^(More|Altro)$/ }).click();
}
