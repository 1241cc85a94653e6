import { expect, test } from 'vitest';
import { compactSheetTop, sheetKeyboardLayout, TAB_SLOT_H } from './subjectSheetLayout';

test.each([
  [0, { compact: false, slotH: 176, scrolls: false, padBottom: 36 }, null],
  [300, { compact: true, slotH: 176, scrolls: false, padBottom: 312 }, 85],
  [400, { compact: true, slotH: 129, scrolls: true, padBottom: 412 }, 32],
  [600, { compact: true, slotH: 0, scrolls: true, padBottom: 612 }, -39],
])('over a keyboard of %d points the subject sheet keeps its fields in view', (keyboard, layout, top) => {
  const room = { screenH: 800, insetTop: 24, insetBottom: 20, slotH: TAB_SLOT_H };
  expect(sheetKeyboardLayout(keyboard, room)).toEqual(layout);
  if (top !== null) expect(compactSheetTop(keyboard, room)).toBe(top);
});
