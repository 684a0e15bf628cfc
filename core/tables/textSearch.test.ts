/*
 * Checks that a search ignores case and accents unless told otherwise, yet takes punctuation
 * literally and keeps whole Korean syllables and voiced kana apart.
 */
import { expect, test } from 'vitest';
import { makeSearchPattern, makeTextFinder } from './textSearch';

test.each([
  ['cafe', 'Un CAFÉ au lait', true],
  ['Café', 'cafe', true],
  // As some systems write the names of files.
  ['résu', 'Re\u0301sumé', true],
  ['ёлка', 'Елка', true],
  ['a.b', 'axb', false],
  ['바', '바다', true],
  ['바', '밥', false],
  ['か', 'が', false],
])('"%s" is found in "%s": %s', (searched, text, isFound) => {
  expect(makeTextFinder(searched)(text)).toBe(isFound);
});

test('what has other accents is replaced by no search, and found by none that matches the case', () => {
  // Case is ignored but accents count here, so both "schon" and "Schon" become "-" while "schön"
  // stays.
  expect('schon schön Schon'.replace(makeSearchPattern('schon', false, true), '-')).toBe('- schön -');
  expect(makeTextFinder('schon', true)('schön')).toBe(false);
});
