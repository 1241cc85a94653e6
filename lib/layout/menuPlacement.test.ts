import { expect, it } from 'vitest';
import { dividerHiddenByLift, liftGapPieces } from './liftedRow';
import {
  menuGrowOrigin,
  menuHeightEstimate,
  menuPlaceBelow,
  menuRowAt,
  menuSheetLeft,
  menuSheetLeftEnd,
  menuSheetVertical,
  SHEET_TOP_UNMEASURED,
} from './menuPlacement';
import { featherPlayShift, timerPlayShift } from './playGlyph';

const anchorAt = (x: number) => ({ x, y: 100, w: 40, h: 50 });

it('opens below its anchor where it just fits, else above', () => {
  const anchor = anchorAt(0);
  expect(menuPlaceBelow(anchor, 200, 404, 20)).toBe(true);
  expect(menuPlaceBelow(anchor, 201, 404, 20)).toBe(false);
  expect(menuSheetVertical(anchor, true, 404)).toEqual({ top: 160 });
  expect(menuSheetVertical(anchor, false, 404)).toEqual({ bottom: 314 });
});

it.each([
  // anchor's left, host's width → centred, at the anchor's end, where it grows from
  [300, 800, 190, 80, 130],
  [0, 800, 16, 16, 4],
  [790, 800, 524, 524, 260],
  [100, 280, 16, 16, 104],
])('keeps a menu for an anchor at %s inside a host of %s', (x, host, centred, atEnd, origin) => {
  const anchor = anchorAt(x);
  expect(menuSheetLeft(anchor, host)).toBe(centred);
  expect(menuSheetLeftEnd(anchor, host)).toBe(atEnd);
  expect(menuGrowOrigin(anchor, centred, 260, true)).toEqual([origin, '0%', 0]);
});

it('finds the row under the finger', () => {
  const rows = [{ top: 0, height: 46 }, undefined, { top: 46, height: 46 }];
  const at = (y: number) => menuRowAt(y, 200, rows);
  expect([199, 200, 246, 247, 292, 293].map(at)).toEqual([-1, 0, 0, 2, 2, -1]);
  expect(menuRowAt(20, SHEET_TOP_UNMEASURED, rows)).toBe(-1);
});

it('estimates its height from its rows', () => {
  const items = [{}, { section: true }, {}];
  expect(menuHeightEstimate(items)).toBe(3 * 46 + 2 + 6);
  expect(menuHeightEstimate(items, 'card', false)).toBe(3 * 64 + 6 + 12);
  expect([menuHeightEstimate([]), menuHeightEstimate([], 'card')]).toEqual([0, 12]);
});

it('draws a card in two pieces around the lifted row', () => {
  const ids = ['a', 'b', 'c'];
  const place = { y: 60, h: 50 };
  expect(liftGapPieces(ids, 'b', place)).toEqual({ above: { top: -1, height: 61 }, below: { top: 110 } });
  expect(liftGapPieces(ids, 'a', place)?.above).toBeNull();
  expect(liftGapPieces(ids, 'c', place)?.below).toBeNull();
  expect([
    liftGapPieces(ids, 'gone', place),
    liftGapPieces(ids, 'b', null),
    liftGapPieces(ids, null, place),
  ]).toEqual([null, null, null]);
  expect([0, 1, 2].map((row) => dividerHiddenByLift(row, 1))).toEqual([false, true, true]);
  expect(dividerHiddenByLift(0, -1)).toBe(false);
});

it('centres play triangles by eye', () => {
  expect([14, 16, 20, 26, 28].map(featherPlayShift)).toEqual([0.85, 0.97, 1.21, 1.58, 1.7]);
  expect(timerPlayShift).toBe(-0.86);
});
