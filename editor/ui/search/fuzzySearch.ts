/** Fuzzy search over weighted fields, as all choosers of the editor do it: without regard to case and accents. */

import { normalizeForSearch } from '@core/tables/textSearch';
import type { Expression, FuseGetFunction, FuseResultMatch, IFuseOptions, RangeTuple } from 'fuse.js';

export interface SearchMatch {
  key: string;
  /** The text that was searched, normalized: the ranges count its characters. */
  value: string;
  /** From the first to the last character, both included. */
  indices: readonly RangeTuple[];
}

export interface SearchResult<Item> {
  item: Item;
  /** Empty in a list that wasn't searched. */
  matches: SearchMatch[];
  /** The lower the better. */
  score?: number;
}

const getNormalizedValue: FuseGetFunction<unknown> = (item, path) => {
  let values: unknown[] = [item];
  for (const step of typeof path === 'string' ? path.split('.') : path)
    values = values
      .flatMap((value) => (value as Record<string, unknown> | null)?.[step] ?? [])
      .filter((value) => value !== '');
  const texts = values.filter((value) => typeof value === 'string').map(normalizeForSearch);
  return texts.length > 1 ? texts : (texts[0] ?? '');
};

/** Callers add their fields and weights, and may ask for scores. */
export const fuzzySearchOptions = {
  minMatchCharLength: 1,
  threshold: 0.35,
  ignoreLocation: true,
  findAllMatches: true,
  includeMatches: true,
  useExtendedSearch: true,
  getFn: getNormalizedValue,
} satisfies IFuseOptions<unknown>;

/** The words of a search text. The matcher would treat "|" as an operator. */
export const getSearchWords = (searchText: string): string[] =>
  normalizeForSearch(searchText)
    .replaceAll('|', ' ')
    .trim()
    .split(' ')
    .filter((word) => word !== '');

/** Builds a query that matches any of the words in any of the fields. */
export const buildMultiKeySearchQuery = (searchText: string, keys: string[]): Expression => ({
  $or: getSearchWords(searchText).map((word) => ({ $or: keys.map((key) => ({ [key]: `'${word}` })) })),
});

export const toSearchResult = <Item>(result: {
  item: Item;
  score?: number;
  matches?: readonly FuseResultMatch[];
}): SearchResult<Item> => ({
  item: result.item,
  score: result.score,
  matches: (result.matches ?? []).map(({ key = '', value = '', indices }) => ({ key, value, indices })),
});

/** The ranges to highlight: only where the whole search text occurs. */
export function toHighlightCoordinates(result: SearchResult<unknown>, searchText: string): SearchMatch[] {
  const wanted = normalizeForSearch(searchText);
  return result.matches.map(({ key, value, indices }) => ({
    key,
    value,
    indices: indices.flatMap(([start, end]): RangeTuple[] => {
      const place = value.slice(start, end + 1).indexOf(wanted);
      return place < 0 || wanted === '' ? [] : [[start + place, start + place + wanted.length - 1]];
    }),
  }));
}
