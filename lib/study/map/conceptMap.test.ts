import { expect, it } from 'vitest';
import {
  findNode,
  mapOutline,
  mapSpoken,
  mapSpokenParts,
  mapStateOf,
  nodeCount,
  nodeSpoken,
  parseConceptMap,
} from './conceptMap';

const cell = {
  title: '  ',
  root: { label: ' Cell ', text: 'The unit of life.' },
  branches: [
    {
      label: 'Wall',
      link: 'is held by',
      text: 'Gives shape.',
      children: [{ label: 'Cellulose' }, { label: ' ' }, { label: 'Lignin', text: 'Makes it hard.' }],
    },
    7,
    { label: 'Nucleus', children: { label: 'no list' } },
  ],
};

it('keeps the backend’s numbering when an unusable concept is left out', () => {
  const map = parseConceptMap(JSON.stringify(cell));
  expect(map?.title).toBe('Cell');
  expect(map?.branches.map(({ id }) => id)).toEqual(['b1', 'b3']);
  expect(map?.branches[0]?.children.map(({ id }) => id)).toEqual(['b1.1', 'b1.3']);
  expect(map?.branches[1]?.children).toEqual([]);
});

it.each([
  'no json',
  '[]',
  null,
  4,
  { branches: cell.branches },
  { ...cell, root: { label: '   ' } },
  { root: cell.root },
  { root: cell.root, branches: [{ label: '' }, 'Wall'] },
])('finds nothing to draw in %j', (json) => {
  expect(parseConceptMap(json)).toBeNull();
});

it('takes only "mind" for a mind map', () => {
  expect(parseConceptMap({ ...cell, style: 'mind' })?.style).toBe('mind');
  expect(parseConceptMap({ ...cell, style: 'Mind' })?.style).toBe('concept');
  const record = { item_id: 4, status: 'writing', failure: null, style: 'mind' } as const;
  expect(mapStateOf(record)).toEqual({
    itemId: 4,
    status: 'writing',
    failure: null,
    map: null,
    style: 'mind',
  });
});

const concept = parseConceptMap(cell);
const mind = parseConceptMap({ ...cell, style: 'mind' });
if (!concept || !mind) throw new Error('The sample maps have to be readable.');

it('counts and finds concepts', () => {
  expect(nodeCount(concept)).toBe(5);
  expect(findNode(concept, 'n0')?.kind).toBe('root');
  expect(findNode(concept, 'b3')).toMatchObject({ kind: 'branch', branch: 1, node: { label: 'Nucleus' } });
  expect(findNode(concept, 'b1.3')).toMatchObject({
    kind: 'child',
    branch: 0,
    index: 1,
    node: { label: 'Lignin' },
  });
  expect(findNode(concept, 'b2')).toBeNull();
});

it('writes the map down, with the linking words only where they are drawn', () => {
  expect(mapOutline(concept).split('\n').slice(0, 7)).toEqual([
    '# Cell',
    '',
    'The unit of life.',
    '',
    '## Wall',
    '*Cell → is held by → Wall.* Gives shape.',
    '- **Cellulose**: ',
  ]);
  expect(mapOutline(mind)).toContain('## Wall\nGives shape.\n');
});

it('speaks every concept once, and nothing that is blank', () => {
  expect(mapSpokenParts(concept).map(({ id }) => id)).toEqual([
    'n0',
    'n0',
    'b1',
    'b1',
    'b1.1',
    'b1.3',
    'b1.3',
    'b3',
  ]);
  expect(mapSpoken(concept)).toContain('Cell, is held by: Wall.\n\nGives shape.\n\nCellulose.');
  expect(mapSpoken(mind)).toContain('The unit of life.\n\nWall.\n\n');
  expect(nodeSpoken({ id: 'b1', label: 'Wall', text: '  ' })).toBe('Wall.');
});
