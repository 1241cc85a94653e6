import { expect, test } from 'vitest';
import { breakableLabel } from './labelSize';

test.each([
  ['Insegnamento', 'Insegna-mento'],
  ['Programmazione', 'Program-ma-zione'],
  ['Educazione civica', 'Edu-ca-zione civica'],
  ['Elettrotecnica', 'Elet-tro-tecnica'],
])('a word that is too long for its box may break after a syllable: %s', (label, broken) => {
  expect(breakableLabel(label, 16, 85).replaceAll('\u00AD', '-')).toBe(broken);
});
