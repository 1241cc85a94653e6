import { expect, it } from 'vitest';
import { type ConceptMap, findNode, type NodePlace, parseConceptMap } from './conceptMap';
import { mapEdit } from './mapEdit';

const map = parseConceptMap({
  root: { label: 'Cell', text: 'The unit of life.' },
  branches: [{ label: 'Wall', link: 'is held by', text: 'Gives shape.', children: [{ label: 'Lignin' }] }],
}) as ConceptMap;
const at = (id: string) => findNode(map, id) as NodePlace;

it('sends only what is different, and linking words only for a branch of a concept map', () => {
  const same = { label: ' Wall ', link: 'is held by ', text: 'Gives shape.\n' };
  expect(mapEdit(at('b1'), 'concept', same)).toBeNull();
  expect(mapEdit(at('b1'), 'concept', { ...same, link: 'has' })).toEqual({ node: 'b1', link: 'has' });
  expect(mapEdit(at('b1'), 'mind', { ...same, link: 'has' })).toBeNull();
  expect(mapEdit(at('b1.1'), 'concept', { label: '  ', link: 'has', text: 'Hard.' })).toEqual({
    node: 'b1.1',
    label: '',
    text: 'Hard.',
  });
});
