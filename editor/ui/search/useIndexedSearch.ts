import { useMemo } from 'react';
import {
  type CatalogueItem,
  type ChosenCategory,
  hasFilteredTag,
  isInCategory,
} from './internal/filterItems';
import { buildIndex, logSkippedSearch, measure, shuffle } from './internal/measure';
import { SubstringIndex } from './internal/SubstringIndex';
import type { SearchFilter } from './TagFilter';

/** How near an item is to the most relevant one: each band is half as deep as the one below it. */
const bandLimits = [1 / 2, 3 / 4, 7 / 8, 15 / 16, 31 / 32, 63 / 64];

/** Keeps the items that pass all filters, most relevant first. */
export function sortByPertinence<Item>(items: Item[], filters: SearchFilter<Item>[]): Item[] {
  const rated = items
    .map((item) => ({
      item,
      pertinence: filters.reduce((product, filter) => product && product * filter.getPertinence(item), 1),
    }))
    .filter(({ pertinence }) => pertinence > 0);
  const pertinences = rated.map(({ pertinence }) => pertinence);
  const min = Math.min(1, ...pertinences);
  const range = Math.max(0, ...pertinences) - min;
  if (range <= 0) return rated.map(({ item }) => item);
  const bandOf = (pertinence: number) =>
    bandLimits.filter((limit) => pertinence > min + range * limit).length;
  return rated.sort((a, b) => bandOf(b.pertinence) - bandOf(a.pertinence)).map(({ item }) => item);
}

/** Searches a catalogue for items that hold every word of the text. Null while there is no catalogue. */
export function useIndexedSearch<Item extends CatalogueItem>(
  searchItems: Record<string, Item> | null | undefined,
  getSearchableText: (item: Item) => string,
  searchText: string,
  chosenCategory: ChosenCategory | null | undefined,
  chosenFilters: ReadonlySet<string> | null | undefined,
  filters?: SearchFilter<Item>[],
): Item[] | null {
  const index = useMemo(() => {
    if (!searchItems) return null;
    const entries = Object.entries(searchItems);
    return buildIndex(entries.length, () => {
      const newIndex = new SubstringIndex();
      for (const [id, item] of entries) newIndex.add(id, getSearchableText(item));
      return newIndex;
    });
  }, [searchItems, getSearchableText]);

  const unsearched = useMemo(() => {
    const ordered = searchItems && Object.values(searchItems);
    return ordered && { ordered, shuffled: shuffle(ordered) };
  }, [searchItems]);

  const found = useMemo(() => {
    if (!searchText) return unsearched && (chosenCategory ? unsearched.ordered : unsearched.shuffled);
    if (!searchItems || !index) {
      logSkippedSearch();
      return null;
    }
    return measure(
      () => index.search(searchText).map((id) => searchItems[id]!),
      ({ length }) => `Found ${length} items`,
    );
  }, [searchText, searchItems, index, unsearched, chosenCategory]);

  return useMemo(() => {
    if (!found) return null;
    const filter = () => {
      const kept = found.filter(
        (item) =>
          (!chosenCategory || (item.tags && isInCategory(item, chosenCategory))) &&
          (!chosenFilters?.size || hasFilteredTag(item, chosenFilters)),
      );
      return filters ? sortByPertinence(kept, filters) : kept;
    };
    return measure(filter, () => 'Filtered items by category/filters');
  }, [found, chosenCategory, chosenFilters, filters]);
}
