import { normalizeForSearch } from '@core/tables/textSearch';
import { type CatalogueItem, type ChosenCategory, isInCategory } from './internal/filterItems';
import { shuffle } from './internal/measure';
import type { SearchFilter } from './TagFilter';

/** How near an item is to the most relevant one: each band is half as deep as the one below it. */
const bandLimits = [1 / 2, 3 / 4, 7 / 8, 15 / 16, 31 / 32, 63 / 64];

/** Keeps the items that pass all filters, most relevant first. */
export function sortByPertinence<Item>(items: Item[], filters: readonly SearchFilter<Item>[]): Item[] {
  const active = filters.filter((filter) => filter.hasFilters());
  if (active.length === 0) return items;
  const rated = items
    .map((item) => ({
      item,
      pertinence: active.reduce((product, filter) => product && product * filter.getPertinence(item), 1),
    }))
    .filter(({ pertinence }) => pertinence > 0);
  const pertinences = new Set(rated.map(({ pertinence }) => pertinence));
  const min = Math.min(1, ...pertinences);
  const range = Math.max(0, ...pertinences) - min;
  const bands: Item[][] = [...bandLimits, 1].map(() => []);
  for (const { item, pertinence } of rated)
    bands[bandLimits.filter((limit) => pertinence > min + range * limit).length]!.push(item);
  return bands.reverse().flat();
}

export interface ItemsSearch<Item> {
  searchText?: string;
  chosenCategory?: ChosenCategory | null;
  filters?: readonly SearchFilter<Item>[];
}

const getWords = (searchText: string): string[] =>
  normalizeForSearch(searchText).split(/\s+/).filter(Boolean);

/** Returns whether a text contains every word of a search, anywhere in its words. */
export function makeWordsMatcher(searchText: string): (text: string) => boolean {
  const words = getWords(searchText);
  return (text) => {
    const searched = normalizeForSearch(text);
    return words.every((word) => searched.includes(word));
  };
}

/** Ends the text of each item: nobody types it. */
const terminator = '\0';

/**
 * Searches a catalogue, whose searchable texts are made once. With ten thousand
 * items, that takes less than a frame.
 */
export class IndexedSearch<Item extends CatalogueItem> {
  /** Those of all items, one after the other: the browser searches one long text faster than many short ones. */
  readonly #texts: string;
  /** Where the text of each item ends. */
  readonly #ends: number[] = [];
  /** Nobody comes first for ever. */
  readonly #shuffled: Item[];

  constructor(
    readonly items: Item[],
    getSearchableText: (item: Item) => string,
  ) {
    const texts = items.map((item) => normalizeForSearch(getSearchableText(item)) + terminator);
    this.#texts = texts.join('');
    let end = 0;
    for (const { length } of texts) {
      end += length;
      this.#ends.push(end);
    }
    this.#shuffled = shuffle(items);
  }

  #findWords([word = '', ...others]: string[]): Item[] {
    const [items, texts, ends] = [this.items, this.#texts, this.#ends];
    const found: Item[] = [];
    let index = 0;
    for (let place = texts.indexOf(word); place >= 0; place = texts.indexOf(word, ends[index])) {
      while (ends[index]! <= place) index++;
      const text = others.length > 0 ? texts.slice(ends[index - 1] ?? 0, ends[index]) : '';
      if (others.every((other) => text.includes(other))) found.push(items[index]!);
    }
    return found;
  }

  find({ searchText = '', chosenCategory, filters = [] }: ItemsSearch<Item>): Item[] {
    const words = getWords(searchText);
    const found = words.length > 0 ? this.#findWords(words) : chosenCategory ? this.items : this.#shuffled;
    const kept = chosenCategory ? found.filter((item) => isInCategory(item, chosenCategory)) : found;
    return sortByPertinence(kept, filters);
  }
}
