import { beforeEach, expect, test } from 'vitest';
import { dialogs } from '@/lib/controls/dialogs';
import { type ViewableDocument, viewDocument, viewedDocument } from './viewedDocument';

beforeEach(() => {
  dialogs.set([]);
  viewedDocument.set(null);
});

test.each<[Pick<ViewableDocument, 'name' | 'kind'>, 'inside' | 'elsewhere']>([
  [{ name: 'Essay.docx' }, 'elsewhere'],
  [{ name: 'Essay.pdf' }, 'inside'],
  [{ name: 'Essay' }, 'inside'],
  [{ name: 'Essay.docx', kind: 'pdf' }, 'inside'],
])('%j opens %s', (document, place) => {
  viewDocument({ uri: 'file:///essay', ...document });
  expect([viewedDocument.get() !== null, dialogs.get().length]).toEqual(
    place === 'inside' ? [true, 0] : [false, 1],
  );
});
