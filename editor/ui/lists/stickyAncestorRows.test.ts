/*
 * Checks the sticky-row arithmetic on plain lists of depths, with no DOM. The helper stick builds
 * the parent indexes first and hands them to computeStickyRows with geometry in which row n starts
 * at n * 32, so an expected value can be worked out by hand.
 */
import { expect, test } from 'vitest';
import {
  areStickyRowsEqual,
  computeParentIndexes,
  computeStickyRows,
  getStickyRowsHeight,
} from './stickyAncestorRows';

const rowHeight = 32;

function stick(depths: number[], scrollOffset: number, listHeight = 400) {
  const flattenedData = depths.map((depth) => ({ depth }));
  const rows = computeStickyRows({
    flattenedData,
    parentIndexes: computeParentIndexes(flattenedData),
    scrollOffset,
    listHeight,
    maxCount: 7,
    getRowTop: (index) => index * rowHeight,
    getRowHeight: () => rowHeight,
    getRowIndexAt: (offset) => Math.floor(offset / rowHeight),
  });
  // Heights are left out of the result: here they are all 32.
  return rows.map(({ index, top }) => [index, top]);
}

/** Ten folders inside each other, with many leaves in the innermost. */
const deep = [...Array(10).keys(), ...Array(100).fill(10)];

test('parents are found by depth', () => {
  // Row 3 has depth 1, so rows 2 and 1 are dropped as possible parents and row 0 remains.
  // Top-level rows get -1.
  expect(computeParentIndexes([0, 1, 2, 1, 0].map((depth) => ({ depth })))).toEqual([-1, 0, 1, 0, -1]);
});

test.each<[string, number[], number, Array<[index: number, top: number]>]>([
  ['nothing sticks in a list that is not scrolled', deep, 0, []],
  ['a folder sticks over its content', [0, 1, 1, 1, 1], 10, [[0, 0]]],
  ['a leaf never sticks', [0, 0, 0, 0], 10, []],
  // The view starts with the folder of row 2, which is in its place.
  ['a folder that stands in its place does not stick', [0, 0, 0, 1, 1, 1], 64, []],
  // The last row of the folder ends 10 pixels below the top of the view.
  ['a folder leaves with the end of its content', [0, 1, 1, 0, 0, 0], 86, [[0, -22]]],
])('%s', (_title, depths, scrollOffset, expected) => {
  expect(stick(depths, scrollOffset)).toEqual(expected);
});

test('sticky rows take at most 40 % of the view, and are at most seven', () => {
  // 40 % of 400 is 160, exactly five rows of 32. At 560 it is 224, exactly seven, so a row that
  // just fits still sticks. At 2000 there is room for 25, and maxCount decides.
  expect(stick(deep, 1000, 400)).toHaveLength(5);
  expect(stick(deep, 1000, 560)).toHaveLength(7);
  expect(stick(deep, 1000, 2000)).toHaveLength(7);
});

test('the space above a row is that of its own ancestors', () => {
  const parentIndexes = computeParentIndexes(deep.map((depth) => ({ depth })));
  const heightAbove = (index: number, listHeight: number) =>
    getStickyRowsHeight({ parentIndexes, index, maxCount: 7, listHeight, getRowHeight: () => rowHeight });
  // Row 2 has two ancestors, 2 * 32 = 64. Row 50 has ten, cut to 160 by the height and to 224 by
  // the count.
  expect([heightAbove(0, 400), heightAbove(2, 400), heightAbove(50, 400), heightAbove(50, 2000)]).toEqual([
    0, 64, 160, 224,
  ]);
});

test('the order of sticky rows matters', () => {
  const [a, b] = [
    { index: 0, top: 0, height: 32 },
    { index: 1, top: 32, height: 32 },
  ];
  // The copy of a shows that values are compared, not object identity.
  expect([areStickyRowsEqual([a, b], [{ ...a }, b]), areStickyRowsEqual([a, b], [b, a])]).toEqual([
    true,
    false,
  ]);
});
