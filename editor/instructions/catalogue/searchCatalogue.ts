import { normalizeForSearch } from '@core/tables/textSearch';
import { getSearchWords } from '@ui/search/fuzzySearch';
import type { CatalogueEntry } from './CatalogueEntry';
import { everydayInstructions, synonyms } from './searchVocabulary';

const weights = { name: 5, description: 3, group: 1 };

const isWordStart = (text: string, index: number) => index === 0 || /[\s\-_/("]/.test(text[index - 1]!);

/** 2 when the text has a word starting with `wanted`, 1 when it only contains it, else 0. */
function getMatchQuality(text: string, wanted: string): number {
  let index = text.indexOf(wanted);
  if (index < 0) return 0;
  for (; index >= 0; index = text.indexOf(wanted, index + 1)) if (isWordStart(text, index)) return 2;
  // A single letter inside a word would match almost everything.
  return wanted.length > 1 ? 1 : 0;
}

/** Functions that users write for themselves often have nothing but a sentence. */
const describe = ({ description, metadata }: CatalogueEntry): string =>
  description || ('getSentence' in metadata ? metadata.getSentence() : '');

interface CatalogueSearchOptions<Entry> {
  /** Called once for each entry. */
  isUsable?: (entry: Entry) => boolean;
  /** The properties of the behavior or custom object whose events are edited. They lead to what compares and changes variables. */
  propertyNames?: readonly string[];
}

/**
 * Returns a function that finds the entries holding any word of a text in their name, description or group, best
 * first: the exact name, then everyday instructions, then the most words found, then the whole text in the name,
 * then by weight, then what is usable. Ties keep their order, which has the common instructions first. It is fast
 * enough to run on every key.
 */
export function makeCatalogueSearch<Entry extends CatalogueEntry>(
  entries: readonly Entry[],
  { isUsable = () => true, propertyNames = [] }: CatalogueSearchOptions<Entry> = {},
): (searchText: string) => Entry[] {
  const propertyWords =
    propertyNames.length > 0 ? ['property', ...propertyNames.map(normalizeForSearch)] : [];
  const getEverydayWords = (type: string) => {
    const words = Object.hasOwn(everydayInstructions, type) ? everydayInstructions[type]! : '';
    return type === 'NumberVariable' || type === 'SetNumberVariable'
      ? [words, ...propertyWords].join(' ')
      : words;
  };
  const index = entries.map((entry) => ({
    entry,
    name: normalizeForSearch(entry.displayedName),
    description: normalizeForSearch(describe(entry)),
    group: normalizeForSearch(entry.fullGroupName),
    everydayWords: getEverydayWords(entry.type),
    isDeprecated: entry.fullGroupName.includes('deprecated'),
    isUsable: isUsable(entry),
  }));

  const search = (words: string[]): Entry[] => {
    const phrase = words.join(' ');
    const results: { entry: Entry; rank: number[] }[] = [];
    for (const { entry, name, description, group, everydayWords, isDeprecated, isUsable } of index) {
      const scores = words.map(
        (word) =>
          getMatchQuality(name, word) * weights.name ||
          Math.max(
            Math.sign(getMatchQuality(description, word)) * weights.description,
            getMatchQuality(group, word) * weights.group,
          ),
      );
      const foundCount = scores.filter(Boolean).length;
      const isEveryday =
        words.length > 0 && words.every((word) => getMatchQuality(everydayWords, word) === 2);
      if (foundCount === 0 && !isEveryday) continue;
      const rank = [
        Number(isDeprecated),
        -Number(name === phrase),
        -Number(isEveryday && isUsable),
        -foundCount,
        -getMatchQuality(name, phrase),
        -scores.reduce((sum, score) => sum + score),
        -Number(name.startsWith(phrase)),
        -Number(isUsable),
      ];
      results.push({ entry, rank });
    }
    return results.sort((a, b) => compareRanks(a.rank, b.rank)).map(({ entry }) => entry);
  };
  return (searchText) => {
    const words = getSearchWords(searchText);
    const found = search(words);
    const others = words.map((word) => (Object.hasOwn(synonyms, word) ? synonyms[word]! : word));
    return found.length > 0 ? found : search(others);
  };
}

function compareRanks(a: number[], b: number[]): number {
  for (let level = 0; level < a.length; level++) if (a[level] !== b[level]) return a[level]! - b[level]!;
  return 0;
}

/** Returns where the words of a search stand in a text: ordered, without overlaps, both ends included. */
export function findMatchRanges(text: string, searchText: string): [start: number, end: number][] {
  const normalized = normalizeForSearch(text);
  // Some scripts decompose into more characters, which would shift the ranges.
  if (normalized.length !== text.length) return [];
  const ranges: [number, number][] = [];
  const found = getSearchWords(searchText)
    .filter((word) => word.length > 1 && normalized.includes(word))
    .map((word): [number, number] => [normalized.indexOf(word), normalized.indexOf(word) + word.length - 1]);
  for (const [start, end] of found.sort(([a], [b]) => a - b)) {
    const last = ranges.at(-1);
    if (last && start <= last[1]) last[1] = Math.max(last[1], end);
    else ranges.push([start, end]);
  }
  return ranges;
}
