import { expect, test } from 'vitest';
import { answerTitle, cardsText, exportAnswerPdf, exportCardsText } from './answerExports';
import { type FileExportPorts, fileName } from './fileExports';

function doubles(status = 200) {
  const steps: string[] = [];
  const ports: FileExportPorts = {
    token: async () => 'token',
    apiUrl: 'https://backend',
    folder: async () => {
      steps.push('empty');
      return 'file:///export/';
    },
    post: async (address, _, file) => {
      steps.push(`${address} → ${file}`);
      return status;
    },
    writeText: async (file) => void steps.push(`write ${file}`),
    share: async (_, title) => void steps.push(`share ${title}`),
  };
  return { ports, steps };
}

const set = {
  cards: [
    { question: 'a\tb', answer: ' c\r\n\r\nd ' },
    { question: 'e', answer: 'f' },
  ],
};

test.each([
  ['Cell  biology: part 1/2', 'Cell biology part 12.pdf'],
  ['?!', 'Quiz.pdf'],
  ['x'.repeat(100), `${'x'.repeat(80)}.pdf`],
])('the title %j names the file %j', (title, name) => expect(fileName(title, 'Quiz', 'pdf')).toBe(name));

test('an answer is named by its first main heading', () => {
  expect(answerTitle('Hi\n## no\n#no\n  # Photosynthesis: light \n# later')).toBe('Photosynthesis: light');
  expect(answerTitle('no heading')).toBeUndefined();
});

test('a card is one line of the text file', () => expect(cardsText(set)).toBe('a b\tc d\ne\tf\n'));

test('two exports at once keep each its file until it has been handed over', async () => {
  const { ports, steps } = doubles();
  await Promise.all([exportAnswerPdf(ports, 'Hello', 'it'), exportCardsText(ports, set, 'it')]);
  expect(steps).toHaveLength(6);
  expect(steps.filter((step) => step === 'empty' || step.startsWith('share'))).toEqual([
    'empty',
    expect.stringMatching(/^share /),
    'empty',
    expect.stringMatching(/^share /),
  ]);
  expect(steps).toContain('https://backend/export/answer.pdf?lang=it → file:///export/Risposta%20Quolo.pdf');
  expect(steps).toContain('share Flashcard.txt');
});

test('a file that the backend refuses to draw is never shared', async () => {
  const { ports, steps } = doubles(503);
  await expect(exportAnswerPdf(ports, 'Hello', 'en')).rejects.toThrow('503');
  expect(steps.some((step) => step.startsWith('share'))).toBe(false);
});
