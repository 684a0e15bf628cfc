/*
 * Checks which labels a search finds and in what order: case doesn't matter, and an item with an
 * empty label is kept at the end whatever is typed.
 */
import { expect, test } from 'vitest';
import { filterCommandPaletteOptions } from './filterCommandPaletteOptions';

const labels = [
  'General 〉Show Home',
  'General 〉Open scene...',
  'Project 〉Export game',
  'Scene 〉Toggle grid',
  '',
];

// "gr" misses "Project 〉Export game", as no r follows its g.
test.each([
  ['', labels],
  ['OPEN', ['General 〉Open scene...', '']],
  ['opsc', ['General 〉Open scene...', '']],
  // Substring matches rank before subsequence matches.
  ['gr', ['Scene 〉Toggle grid', 'General 〉Show Home', 'General 〉Open scene...', '']],
  ['general', ['General 〉Show Home', 'General 〉Open scene...', '']],
  ['zzz', ['']],
])('"%s" finds %j', (inputValue, found) => {
  expect(filterCommandPaletteOptions(labels, { inputValue, getOptionLabel: (label) => label })).toEqual(
    found,
  );
});
