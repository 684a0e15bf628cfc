/** Fuzzy search over weighted fields, as all choosers of the editor do it: without regard to case and accents. */

import { normalizeForSearch } from '@foundation/text/normalizeForSearch';
import type { Expression, FuseGetFunction, FuseResultMatch, IFuseOptions, RangeTuple } from 'fuse.js';

export interface SearchMatch {
  key: string;
  /** The text that was searched, normalized: the ranges count its characters. */
  value: string;
  /** From the first to the last character, both included. */
  indices: readonly RangeTuple[];
  closestExactMatchIndex?: number | null;
  closestExactMatchAtStartOfWordIndex?: number | null;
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

/** A result without its matches of one character; null when there are no others. */
export function dropSingleCharacterMatches<Result extends SearchResult<unknown>>(
  result: Result,
): Result | null {
  const matches = result.matches
    .map((match) => ({ ...match, indices: match.indices.filter(([start, end]) => end > start) }))
    .filter(({ indices }) => indices.length > 0);
  return matches.length > 0 ? { ...result, matches } : null;
}

const isStartOfWord = (text: string, index: number) => index === 0 || /[\s\-_/]/.test(text[index - 1]!);

/** Records for each match where the whole search text occurs, so that exact matches rank first. */
export function addExactMatchIndices<Result extends SearchResult<unknown>>(
  result: Result,
  searchText: string,
): Result {
  const wanted = normalizeForSearch(searchText);
  const matches = result.matches.map((match) => {
    const exact = match.indices
      .filter(([start, end]) => match.value.slice(start, end + 1).startsWith(wanted))
      .map(([start]) => start);
    return {
      ...match,
      closestExactMatchIndex: exact[0] ?? null,
      closestExactMatchAtStartOfWordIndex: exact.find((start) => isStartOfWord(match.value, start)) ?? null,
    };
  });
  return { ...result, matches };
}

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

const isSet = (index: number | null | undefined): index is number => typeof index === 'number';

/** The smaller comes first, and any before none; null when neither is set. */
function compareIndices(a: number | null | undefined, b: number | null | undefined): number | null {
  if (isSet(a) && isSet(b)) return a - b;
  return isSet(a) ? -1 : isSet(b) ? 1 : null;
}

type ComparableResult = Pick<SearchResult<unknown>, 'matches' | 'score'>;

/** Sorts results by how exactly they match, looking at the fields in the given order. */
export const compareByExactMatches =
  (keys: string[]) =>
  (a: ComparableResult, b: ComparableResult): number => {
    const kinds = ['closestExactMatchAtStartOfWordIndex', 'closestExactMatchIndex'] as const;
    for (const kind of kinds) {
      const [hasA, hasB] = [a, b].map(({ matches }) => matches.some((match) => isSet(match[kind])));
      if (hasA !== hasB) return hasA ? -1 : 1;
    }
    for (const key of keys) {
      const [matchA, matchB] = [a, b].map(({ matches }) => matches.find((match) => match.key === key));
      for (const kind of matchA && matchB ? kinds : kinds.slice(0, 1)) {
        const order = compareIndices(matchA?.[kind], matchB?.[kind]);
        if (order !== null) return order;
      }
    }
    if (a.score !== undefined && b.score !== undefined) return a.score - b.score;
    return b.matches.length - a.matches.length;
  };
