import { expect, test } from 'vitest';
import { matchFrames } from './arrangeFrames';

test.each([
  ['one removed and one added', ['A', 'B', 'C'], ['A', 'C', 'D'], [0, 2, -1]],
  ['another order', ['A', 'B', 'C'], ['C', 'A', 'B'], [2, 0, 1]],
  ['a new drawing, which had no name when it was saved', [null], ['Hero'], [0]],
  ['an image that is used twice', ['A', 'A', 'B'], ['A', 'B', 'A', 'A'], [0, 2, 1, -1]],
])('stored frames find their images: %s', (_, storedNames, names, places) => {
  expect(matchFrames(storedNames, names)).toEqual(places);
});
