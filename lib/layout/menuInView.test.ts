import { expect, test } from 'vitest';
import { menuTopInView } from './menuInView';

const room = { top: 34, bottom: 876 };

test.each([
  { name: 'below its anchor, where it fits', beside: { top: 300 }, height: 200, top: 300 },
  { name: 'above its anchor, where it fits', beside: { bottom: 400 }, height: 200, top: 300 },
  { name: 'taller than the room above its anchor', beside: { bottom: 600 }, height: 400, top: 34 },
  { name: 'taller below than was estimated', beside: { top: 600 }, height: 400, top: 476 },
  { name: 'taller than the window', beside: { top: 600 }, height: 1000, top: 34 },
])('a menu $name shows its first row', ({ beside, height, top }) => {
  expect(menuTopInView(beside, height, 900, room)).toBe(top);
});
