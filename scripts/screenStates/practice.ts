import type { Page } from '@playwright/test';
import type { Backend } from '../../dev-backend';
import type { Picture } from './picture';
import { readAnswer } from './steps';

export const PRACTICE: readonly Picture[] = [
  { name: 'cards', path: '/library', student: 'demo', before: openCards },
  { name: 'cards-back', path: '/library', student: 'demo', before: turnCard },
  { name: 'cards-results', path: '/library', student: 'demo', before: finishCards },
  { name: 'cards-lost', path: '/cards?token=old', student: 'demo' },
  { name: 'quiz', path: '/library', student: 'demo', before: openQuiz },
  { name: 'quiz-answered', path: '/library', student: 'demo', before: answerQuiz },
  { name: 'quiz-results', path: '/library', student: 'demo', before: finishQuiz },
];

async function openCards(page: Page, backend: Backend) {
  const cards = page.getByRole('button', { name: /^Squares, / }).last();
  await readAnswer(() => cards)(page, backend);
  await cards.click();
  await page.getByRole('button', { name: /^(Reveal answer|Mostra la risposta)$/ }).waitFor();
}

async function turnCard(page: Page, backend: Backend) {
  await openCards(page, backend);
  await page.getByRole('button', { name: /^(Reveal answer|Mostra la risposta)$/ }).click();
}

async function finishCards(page: Page, backend: Backend) {
  await openCards(page, backend);
  const done = page.getByRole('button', { name: /^(Done|Fatto)$/ });
  for (let card = 0; !(await done.isVisible()); card++) {
    const mark = card % 2 ? /^(Understood|Capita)/ : /^(Not understood|Non capita)/;
    await page.getByRole('button', { name: mark }).click();
    await page.waitForTimeout(400);
  }
}

async function openQuiz(page: Page, backend: Backend) {
  const quiz = page.getByRole('button', { name: /^Quiz: / }).last();
  await readAnswer(() => quiz)(page, backend);
  await quiz.click();
  await page.getByRole('button', { name: /^A\. / }).waitFor();
}

async function answerQuiz(page: Page, backend: Backend) {
  await openQuiz(page, backend);
  await page.getByRole('button', { name: /^A\. / }).click();
}

async function finishQuiz(page: Page, backend: Backend) {
  await openQuiz(page, backend);
  const done = page.getByRole('button', { name: /^(Done|Fatto)$/ });
  const next = page.getByRole('button', { name: /^(Next question|See results|Prossima|Vedi)/ });
  while (!(await done.isVisible())) {
    await page.getByRole('button', { name: /^A\. / }).click();
    await next.click();
    await page.waitForTimeout(200);
  }
}
