import type { Picture } from './picture';
import { readAnswer } from './steps';

export const ANSWERS: readonly Picture[] = [
  {
    name: 'answer-graph',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('img', { name: /(shaded|ombreggiata)$/ })),
  },
  {
    name: 'answer-timeline',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByText('The Bastille falls')),
  },
  {
    name: 'answer-code',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('button', { name: /^(Copy code|Copia il codice)$/ })),
  },
  {
    name: 'answer-cards',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('button', { name: /^Squares, / })),
  },
];
