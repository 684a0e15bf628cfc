import Fuse from 'fuse.js';
import { useMemo } from 'react';
import {
  buildMultiKeySearchQuery,
  fuzzySearchOptions,
  getSearchWords,
  type SearchResult,
  toHighlightCoordinates,
  toSearchResult,
} from './fuzzySearch';
import {
  type CatalogueItem,
  type ChosenCategory,
  hasFilteredTag,
  isInCategory,
} from './internal/filterItems';
import { buildIndex, logSkippedSearch, measure, shuffle } from './internal/measure';

export type { ChosenCategory } from './internal/filterItems';

interface StoreItemSearchOptions {
  searchText: string;
  chosenItemCategory?: string;
  chosenCategory: ChosenCategory | null;
  chosenFilters: ReadonlySet<string>;
  /** Hidden unless the item is installed. */
  excludedTiers: ReadonlySet<string>;
  /** First in a list that isn't searched. */
  defaultFirstSearchItemIds?: string[];
  shuffleResults?: boolean;
}

const keys = [
  { name: 'name', weight: 2 },
  { name: 'fullName', weight: 5 },
  { name: 'shortDescription', weight: 1 },
  { name: 'tags', weight: 4 },
];

/** With several words, results that hold more of them come first. */
export function rankByWords<Item>(results: SearchResult<Item>[], searchText: string): SearchResult<Item>[] {
  const words = getSearchWords(searchText).filter((word) => word.length >= 2);
  if (words.length < 2) return results;
  return results
    .map((result) => {
      const missing = words.filter((word) => !result.matches.some(({ value }) => value.includes(word)));
      return { ...result, score: missing.length + (result.score ?? 0) };
    })
    .sort((a, b) => a.score - b.score);
}

export function filterStoreItems<Item extends CatalogueItem>(
  results: SearchResult<Item>[],
  options: Omit<StoreItemSearchOptions, 'defaultFirstSearchItemIds' | 'shuffleResults'>,
): SearchResult<Item>[] {
  const { searchText, chosenItemCategory, chosenCategory, excludedTiers } = options;
  const filters = new Set([...options.chosenFilters].map((tag) => tag.toLowerCase()));
  const showsHeaders = searchText === '' && !chosenItemCategory;
  return results.filter(({ item }) => {
    if (chosenItemCategory && item.category !== chosenItemCategory) return false;
    if (chosenCategory && !isInCategory(item, chosenCategory)) return false;
    if (!item.isInstalled && item.tier && excludedTiers.has(item.tier)) return false;
    if (filters.size > 0 && !hasFilteredTag(item, filters, (tag) => tag.toLowerCase())) return false;
    return showsHeaders || !item.categoryId;
  });
}

/** Searches a catalogue by words, in any position. Null while there is no catalogue. */
export function useStoreItemSearch<Item extends CatalogueItem>(
  searchItems: Record<string, Item> | null | undefined,
  options: StoreItemSearchOptions,
): SearchResult<Item>[] | null {
  // A trailing space doesn't change the query.
  const searchText = options.searchText.trim();

  const index = useMemo(() => {
    if (!searchItems) return null;
    const items = Object.values(searchItems);
    return buildIndex(
      items.length,
      () => new Fuse(items, { ...fuzzySearchOptions, minMatchCharLength: 2, includeScore: true, keys }),
    );
  }, [searchItems]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: shuffled once per catalogue, so that the list does not jump when the options change
  const unsearched = useMemo(() => {
    if (!searchItems) return null;
    const { defaultFirstSearchItemIds = [], shuffleResults = true } = options;
    const firstIds = defaultFirstSearchItemIds.filter((id) => searchItems[id]);
    const otherIds = Object.keys(searchItems).filter((id) => !firstIds.includes(id));
    const ids = [...firstIds, ...(shuffleResults ? shuffle(otherIds) : otherIds)];
    return ids.map((id): SearchResult<Item> => ({ item: searchItems[id]!, matches: [] }));
  }, [searchItems]);

  const found = useMemo(() => {
    if (!searchText) return unsearched?.length ? unsearched : null;
    if (!index) {
      logSkippedSearch();
      return null;
    }
    const query = buildMultiKeySearchQuery(
      searchText,
      keys.map(({ name }) => name),
    );
    const results = measure(
      () => index.search(query).map(toSearchResult),
      ({ length }) => `Found ${length} items`,
    );
    return rankByWords(results, searchText).map((result) => ({
      ...result,
      matches: toHighlightCoordinates(result, searchText),
    }));
  }, [searchText, index, unsearched]);

  const { chosenItemCategory, chosenCategory, chosenFilters, excludedTiers } = options;
  return useMemo(
    () =>
      found &&
      measure(
        () =>
          filterStoreItems(found, {
            searchText,
            chosenItemCategory,
            chosenCategory,
            chosenFilters,
            excludedTiers,
          }),
        () => 'Filtered items by category/filters/tier',
      ),
    [found, searchText, chosenItemCategory, chosenCategory, chosenFilters, excludedTiers],
  );
}
