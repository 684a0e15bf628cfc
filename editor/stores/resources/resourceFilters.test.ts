import type { StoreResource } from '@editor/services/asset';
import type { SearchFilter } from '@ui/search/TagFilter';
import { expect, it } from 'vitest';
import { AlphabetSupportFilter, AudioTypeFilter, DurationFilter } from './resourceFilters';

it.each<[string, SearchFilter<StoreResource>, StoreResource['metadata'], boolean]>([
  ['a sound as long as the shortest wanted', new DurationFilter(2), { duration: 2 }, true],
  ['a shorter one', new DurationFilter(2), { duration: 1.5 }, false],
  ['music among sounds', new AudioTypeFilter('sound'), { type: 'music' }, false],
  [
    'a font with a part of the alphabet',
    new AlphabetSupportFilter(['ja']),
    { supportedAlphabets: ['ja_limited'] },
    true,
  ],
  [
    'a font for one of two languages',
    new AlphabetSupportFilter(['fr', 'ar']),
    { supportedAlphabets: ['fr'] },
    false,
  ],
  ['a font of which nothing is known', new AlphabetSupportFilter(['fr']), undefined, false],
])('decides about %s', (_what, filter, metadata, isKept) => {
  expect(filter.getPertinence({ metadata } as StoreResource)).toBe(Number(isKept));
  expect(filter.hasFilters()).toBe(true);
});
