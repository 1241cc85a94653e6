import { expect, it } from 'vitest';
import { readingDoc } from '@/lib/voice/readingDoc';
import { type ConceptMap, mapSpoken, nodeSpoken, parseConceptMap } from './conceptMap';
import { mapReadNodes, nodeLabelWords } from './mapReading';

const map = parseConceptMap({
  root: { label: 'The water cycle', text: 'Water never stops.' },
  branches: [
    {
      label: 'Rain',
      link: 'comes back as',
      text: 'It **falls**.',
      children: [{ label: '1. Drops', text: 'Small.' }],
    },
  ],
}) as ConceptMap;

it('knows the concept of every word that the reader speaks', () => {
  const nodes = mapReadNodes(map);
  const { words } = readingDoc(mapSpoken(map));
  expect(nodes).toHaveLength(words.length);
  expect(nodes[words.findIndex(({ text }) => text === 'falls.')]).toBe('b1');
  expect(nodes[words.findIndex(({ text }) => text === 'Small.')]).toBe('b1.1');
  expect(nodeLabelWords(map.root)).toBe(3);
  expect(readingDoc(nodeSpoken(map.root)).words[3]?.text).toBe('Water');
});
