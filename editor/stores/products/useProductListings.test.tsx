// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import type { AssetStorePack, Bundle, PrivateAssetPack } from '@editor/services/asset';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { PackTypes } from '../assets/searchFilters';
import { stores } from '../stores';
import { useShopProducts } from './useProductListings';

const sell = (productType: ProductType, ...names: string[]) =>
  names.map(
    (name) =>
      ({ id: name, name, productType, categories: [], prices: [{}] }) as unknown as ProductListingData,
  );

it.each<[keyof PackTypes | null, string[]]>([
  [null, ['my bundle', 'bundle', 'template', 'my pack', 'pack', 'free pack']],
  ['isOwned', ['my bundle', 'my pack']],
  ['isFree', ['free pack']],
])('filters packs and bundles by %s', (type, names) => {
  stores.bundles.store.update({ content: sell('BUNDLE', 'bundle', 'my bundle') });
  stores.gameTemplates.store.update({ content: sell('GAME_TEMPLATE', 'template') });
  stores.assetPackListings.store.update({ content: sell('ASSET_PACK', 'pack', 'my pack') });
  const publicAssetPacks = [{ name: 'free pack', tag: 'free pack' } as AssetStorePack];
  stores.assets.store.update({ content: { publicAssetPacks } as never });
  const user = makeUser({
    receivedBundles: [{ id: 'my bundle' } as Bundle],
    receivedAssetPacks: [{ id: 'my pack' } as PrivateAssetPack],
  });
  const packTypes = { isFree: false, isPremium: false, isOwned: false, ...(type && { [type]: true }) };
  const { current } = renderHook(() => useShopProducts({ packTypes }), {
    wrapper: ({ children }) => <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>,
  }).result;
  const { bundles, gameTemplates, assetPacks } = current!;
  expect([...bundles, ...gameTemplates, ...assetPacks].map(({ name }) => name)).toEqual(names);
});
