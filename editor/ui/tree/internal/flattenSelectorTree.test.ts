/*
 * Checks which rows flattenSelectorTree returns for a search and for rows toggled during it, by
 * comparing their names in order.
 */
import { expect, it } from 'vitest';
import type { SelectorTreeItem } from '../SelectorTreeItem';
import { flattenSelectorTree } from './flattenSelectorTree';

type Item = SelectorTreeItem<never>;
const leaf = (name: string): Item => ({ id: name, name });
const folder = (name: string, ...children: Item[]): Item => ({
  ...leaf(name),
  children,
  openIfSearchMatches: true,
});
const items = [
  folder('Players', leaf('Anna'), leaf('Player2'), folder('Pets', leaf('Dog'))),
  folder('Props', leaf('Box')),
  { ...leaf('Result'), ignoresSearch: true },
];

// "player" matches Players and so opens it, which shows Anna as well. Once Players is toggled by
// hand it closes again, and only Player2 stays below it because it matches itself. Result is in
// each list as it ignores the search.
it.each([
  ['', [], 'Players Props Box Result'],
  ['DOG', [], 'Players Pets Dog Result'],
  ['player', [], 'Players Anna Player2 Pets Result'],
  ['player', ['Players'], 'Players Player2 Result'],
  ['player', ['Pets'], 'Players Anna Player2 Pets Dog Result'],
])('shows the rows for the search "%s", with %j toggled by hand', (searchText, toggledIds, expected) => {
  const options = {
    searchText,
    openIds: new Set(['Props']),
    toggledInSearch: new Set(toggledIds),
    forceAllOpened: false,
  };
  expect(
    flattenSelectorTree(items, options)
      .map(({ item }) => item.name)
      .join(' '),
  ).toBe(expected);
});
