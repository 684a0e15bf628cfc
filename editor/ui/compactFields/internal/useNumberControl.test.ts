import { expect, test } from 'vitest';
import { getDraggedValue, readStartValue } from './useNumberControl';

test.each([
  { start: 4, pixels: 10, gives: 9 },
  { start: 4, pixels: 1, gives: 5 },
  { start: 4, pixels: -1, gives: 4 },
  { start: 1.25, pixels: 4, gives: 3.25 },
  { start: 0.1, pixels: 4, gives: 2.1 },
])('$start dragged by $pixels pixels gives $gives', ({ start, pixels, gives }) => {
  expect(getDraggedValue(start, pixels / 2)).toBe(gives);
});

test('an empty field is dragged from 0, and a text that is no number stays as it is', () => {
  expect([
    readStartValue(null),
    readStartValue(''),
    readStartValue('12px'),
    readStartValue('Width()'),
  ]).toEqual([0, 0, 12, null]);
});
