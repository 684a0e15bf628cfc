import Fuse from 'fuse.js';
import { expect, test } from 'vitest';
import {
  buildMultiKeySearchQuery,
  fuzzySearchOptions,
  type SearchMatch,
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

test('ranges are narrowed to the searched text', () => {
  const match: SearchMatch = {
    key: 'name',
    value: 'set the zoom',
    indices: [
      [0, 0],
      [4, 11],
      [8, 11],
    ],
  };
  const [narrowed] = toHighlightCoordinates({ item: null, matches: [match] }, 'Zoom');
  expect(narrowed?.indices).toEqual([
    [8, 11],
    [8, 11],
  ]);
});
