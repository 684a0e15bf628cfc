import Fuse from 'fuse.js';
import { expect, test } from 'vitest';
import {
  addExactMatchIndices,
  buildMultiKeySearchQuery,
  compareByExactMatches,
  dropSingleCharacterMatches,
  fuzzySearchOptions,
  type SearchResult,
  toHighlightCoordinates,
  toSearchResult,
} from './fuzzySearch';

const items = ['Camera zoom', 'Change the écran', 'Set the zoom of the camera', 'Play a sound | music'].map(
  (name) => ({ name }),
);

const find = (searchText: string) =>
  new Fuse(items, { ...fuzzySearchOptions, keys: ['name'] })
    .search(buildMultiKeySearchQuery(searchText, ['name']))
    .map(toSearchResult);

test.each([
  ['CA', ['Camera zoom', 'Set the zoom of the camera']],
  ['ec', ['Change the écran']],
  ['zoom  nothing', ['Camera zoom', 'Set the zoom of the camera']],
  ['sound|', ['Play a sound | music']],
  ['xyz', []],
])('"%s" finds %j', (searchText, expected) => {
  expect(find(searchText).map(({ item }) => item.name)).toEqual(expected);
});

const resultWith = (value: string, indices: Array<[number, number]>): SearchResult<null> => ({
  item: null,
  matches: [{ key: 'name', value, indices }],
});

test('ranges are narrowed to the searched text', () => {
  const result = resultWith('set the zoom', [
    [0, 0],
    [4, 11],
    [8, 11],
  ]);
  expect(toHighlightCoordinates(result, 'Zoom')[0]?.indices).toEqual([
    [8, 11],
    [8, 11],
  ]);
  expect(dropSingleCharacterMatches(result)?.matches[0]?.indices).toEqual([
    [4, 11],
    [8, 11],
  ]);
  expect(dropSingleCharacterMatches(resultWith('a', [[0, 0]]))).toBeNull();
});

test('results come first that start a word with the text, then those that hold it earlier', () => {
  const names = ['rezoom', 'a zoom', 'zoom', 'dozoom it'];
  const results = names.map((name) => {
    const start = name.indexOf('zoom');
    return { ...addExactMatchIndices(resultWith(name, [[start, start + 3]]), 'zoom'), name };
  });
  expect(results.sort(compareByExactMatches(['name'])).map(({ name }) => name)).toEqual([
    'zoom',
    'a zoom',
    'rezoom',
    'dozoom it',
  ]);
});
