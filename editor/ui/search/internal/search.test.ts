import { expect, test } from 'vitest';
import { IndexedSearch, sortByPertinence } from '../IndexedSearch';
import { filterStoreItems, rankByWords } from '../useStoreItemSearch';
import type { CatalogueItem, TagsTreeNode } from './filterItems';

const node = (name: string, isTagContainerOnly = false): TagsTreeNode => ({
  name,
  isTagContainerOnly,
  children: [],
  allChildrenTags: [],
});

const catalogue: Record<string, CatalogueItem> = {
  platformer: { tags: ['Platformer', '2D'], category: 'Games' },
  racer: { tags: ['Racing'], categories: ['3D'] },
  experiment: { tier: 'experimental', tags: ['2D'] },
  installedExperiment: { tier: 'experimental', isInstalled: true, tags: ['2D'] },
  header: { categoryId: 'games' },
};

const noFilter = {
  searchText: '',
  chosenCategory: null,
  chosenFilters: new Set<string>(),
  excludedTiers: new Set<string>(),
};

test.each<[string, Partial<Parameters<typeof filterStoreItems>[1]>, string[]]>([
  ['no filter keeps all', {}, Object.keys(catalogue)],
  [
    'headers are no results',
    { searchText: 'a' },
    ['platformer', 'racer', 'experiment', 'installedExperiment'],
  ],
  [
    'a hidden tier hides what is not installed',
    { excludedTiers: new Set(['experimental']) },
    ['platformer', 'racer', 'installedExperiment', 'header'],
  ],
  ['filters look at tags and categories, in any case', { chosenFilters: new Set(['3d']) }, ['racer']],
  ['a category asks for its tag', { chosenCategory: { node: node('Racing'), parentNodes: [] } }, ['racer']],
  [
    'and for those of its parents',
    { chosenCategory: { node: node('Platformer'), parentNodes: [node('3D')] } },
    [],
  ],
  [
    'up to one that only groups others',
    {
      chosenCategory: {
        node: node('Platformer'),
        parentNodes: [node('2D'), node('Kinds', true), node('3D')],
      },
    },
    ['platformer'],
  ],
])('%s', (_title, options, expected) => {
  const results = Object.values(catalogue).map((item) => ({ item, matches: [] }));
  const kept = filterStoreItems(results, { ...noFilter, ...options }).map(({ item }) => item);
  expect(kept).toEqual(expected.map((name) => catalogue[name]));
});

test('what holds more of the words comes first', () => {
  const result = (value: string, score: number) => ({
    item: value,
    score,
    matches: [{ key: 'name', value, indices: [] }],
  });
  const results = [result('space', 0.1), result('space shooter', 0.3)];
  const order = (searchText: string) => rankByWords(results, searchText).map(({ item }) => item);
  expect(order('space shooter')).toEqual(['space shooter', 'space']);
  expect(order('space')).toEqual(['space', 'space shooter']);
});

test('every word must occur somewhere in the text', () => {
  const [pack, fonts] = [{ name: 'Pixel Ádventure pack' }, { name: 'Pixel fonts' }];
  const index = new IndexedSearch([pack, fonts], ({ name }) => name);
  const searchTexts = ['pïxel', 'ADVENT pix', 'fonts pix', 'fonts pack', 'pixel car'];
  const found = searchTexts.map((searchText) => index.find({ searchText }));
  expect(found).toEqual([[pack, fonts], [pack], [fonts], [], []]);
  expect(index.find({ searchText: ' ' })).toHaveLength(2);
});

test('the most relevant items come first, and those without relevance not at all', () => {
  const pertinence = { getPertinence: (item: number) => item, hasFilters: () => true };
  expect(sortByPertinence([0.1, 0, 0.6, 1, 0.2], [pertinence])).toEqual([1, 0.6, 0.1, 0.2]);
  expect(sortByPertinence([0.5, 0.5], [pertinence])).toEqual([0.5, 0.5]);
});
