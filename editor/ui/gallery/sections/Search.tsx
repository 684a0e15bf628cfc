/*
 * Filters 200 generated games by text and tags and shows the results in two layouts. Both enabled
 * search bars share one text, so typing in either changes both, and the second also edits the
 * chosen tags. Text and tags go to the search hook, whose results feed the grid and the list.
 */
import { useMemo, useState } from 'react';
import { Surface } from '../../layout/Surface';
import { ListItem } from '../../lists/ListItem';
import { BoxSearchResults } from '../../search/BoxSearchResults';
import { ListSearchResults } from '../../search/ListSearchResults';
import { SearchBar } from '../../search/SearchBar';
import { useStoreItemSearch } from '../../search/useStoreItemSearch';
import { HighlightedText } from '../../text/HighlightedText';
import { Text } from '../../text/Text';
import { Example } from '../Example';

const kinds = ['Platformer', 'Racing', 'Puzzle', 'Shooter', 'Farming'];
/**
 * Made once, outside the component, so that the hook gets the same set on every render.
 */
const noTiers = new Set<string>();

export function Search() {
  const [searchText, setSearchText] = useState('');
  // The set is replaced and never mutated: React compares by identity and would not render again
  // for a changed set.
  const [chosenFilters, setFilters] = useState<ReadonlySet<string>>(new Set());
  // Built once, so that typing doesn't hand the hook a new object of 200 games each time.
  const games = useMemo(
    () =>
      Object.fromEntries(
        Array.from({ length: 200 }, (_, index) => {
          // The kinds repeat every five games: index 7 gives 7 % 5 = 2, so `game-7` is named
          // "Puzzle 8". The remainder is always a valid index, hence the `!`.
          const kind = kinds[index % kinds.length]!;
          return [
            `game-${index}`,
            { name: `${kind} ${index + 1}`, shortDescription: `A ${kind} game.`, tags: [kind] },
          ];
        }),
      ),
    [],
  );
  // Can be nullish, which the grid receives as null. The grid takes the bare items, while the list
  // takes whole results, because it needs `matches` to highlight the name. The list uses names as
  // ids, which works because each ends in its own number.
  const results = useStoreItemSearch(games, {
    searchText,
    chosenCategory: null,
    chosenFilters,
    excludedTiers: noTiers,
    shuffleResults: false,
  });
  return (
    <>
      <Example title="SearchBar">
        <SearchBar
          value={searchText}
          onChange={setSearchText}
          buildMenuTemplate={() => [{ label: 'Installed' }]}
        />
        <SearchBar
          value={searchText}
          onChange={setSearchText}
          tags={kinds}
          tagsHandler={{
            chosenTags: chosenFilters,
            add: (tag) => setFilters(new Set([...chosenFilters, tag])),
            // Copies the set without this tag. The other tags keep their order.
            remove: (tag) => setFilters(new Set([...chosenFilters].filter((other) => other !== tag))),
          }}
        />
        <SearchBar value="Disabled" onChange={() => {}} disabled />
      </Example>
      <Example title="BoxSearchResults and ListSearchResults">
        <div style={{ display: 'flex', width: 420, height: 300 }}>
          <BoxSearchResults
            searchItems={results?.map(({ item }) => item) ?? null}
            baseSize={130}
            spacing={8}
            renderSearchItem={({ name }) => (
              <Surface background="medium" style={{ height: '100%', padding: 8, boxSizing: 'border-box' }}>
                <Text noMargin>{name}</Text>
              </Surface>
            )}
          />
        </div>
        <div style={{ display: 'flex', width: 420, height: 300 }}>
          <ListSearchResults
            searchItems={results}
            getSearchItemUniqueId={({ item }) => item.name}
            renderSearchItem={({ item, matches }) => (
              <ListItem
                primaryText={
                  <HighlightedText
                    text={item.name}
                    matchesCoordinates={matches.find(({ key }) => key === 'name')?.indices ?? []}
                  />
                }
                secondaryText={item.shortDescription}
              />
            )}
          />
        </div>
      </Example>
    </>
  );
}
