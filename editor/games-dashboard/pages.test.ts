/*
 * Checks that 41 items make three pages of 20, the last with one item, and that an empty list
 * makes one empty page.
 */
import { expect, it } from 'vitest';
import { countPages, getPage } from './pages';

it('cuts a list into pages, the last of which may be short', () => {
  const items = Array.from({ length: 41 }, (_, index) => index);
  expect([countPages(items, 20), getPage(items, 3, 20)]).toEqual([3, [40]]);
  expect([countPages([], 20), getPage([], 1, 20)]).toEqual([1, []]);
});
