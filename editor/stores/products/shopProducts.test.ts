import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { expect, it } from 'vitest';
import { addUnlistedProducts, arrangeProducts, findContainers } from './shopProducts';

const sell = (id: string, productType: ProductType, more: object = {}) =>
  ({
    id,
    productType,
    name: id,
    categories: [],
    prices: [{ value: 1 }],
    ...more,
  }) as unknown as ProductListingData;
const listings = [
  sell('walls', 'ASSET_PACK', { categories: ['props'] }),
  sell('trees', 'ASSET_PACK'),
  sell('all packs', 'ASSET_PACK', { includedListableProductIds: ['walls', 'trees'] }),
  sell('owned', 'ASSET_PACK', { includedListableProductIds: [] }),
  sell('racer', 'GAME_TEMPLATE'),
  sell('starter', 'BUNDLE', { includedListableProducts: [{ productId: 'walls' }] }),
  sell('boats', 'ASSET_PACK'),
];
const freePacks = ['free', 'free props'].map(
  (tag) => ({ tag, name: tag, categories: tag.split(' ').slice(1) }) as unknown as AssetStorePack,
);
const received = {
  receivedAssetPacks: ['owned', 'no longer sold'].map((id) => ({ id, name: id }) as PrivateAssetPack),
  receivedGameTemplates: [],
  receivedBundles: null,
};

it.each([
  [
    null,
    ['owned', 'no longer sold', 'walls', 'trees', 'free', 'boats', 'free props'],
    ['racer'],
    ['starter'],
  ],
  // What the user owns is never out of reach.
  ['props', ['no longer sold', 'walls', 'free props'], [], []],
  ['game-template', ['no longer sold'], ['racer'], []],
])('shows the category %s with what the user owns first', (category, packs, templates, bundles) => {
  const shown = arrangeProducts({
    listings: addUnlistedProducts(listings, received),
    freePacks,
    isOwned: ({ id }) => received.receivedAssetPacks.some((pack) => pack.id === id),
    category,
  });
  const getNames = (products: readonly { name: string }[]) => products.map(({ name }) => name);
  expect(getNames(shown.assetPacks)).toEqual(packs);
  expect(getNames(shown.gameTemplates)).toEqual(templates);
  expect(getNames(shown.bundles)).toEqual(bundles);
  expect(getNames(shown.assetPackBundles)).toEqual(category === null ? ['all packs'] : []);
});

it('finds what a product also comes with, bundles first', () => {
  expect(findContainers(listings, listings[0]!).map(({ id }) => id)).toEqual(['starter', 'all packs']);
});
