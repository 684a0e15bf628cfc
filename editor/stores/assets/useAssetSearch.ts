import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { AssetShortHeader, AssetStorePack } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import { whenIdle } from '@foundation/async/whenIdle';
import { memoizeLatest } from '@foundation/memoizeLatest';
import { useLateStoreValue, useStoreValue } from '@foundation/Store';
import { IndexedSearch } from '@ui/search/IndexedSearch';
import type { ChosenCategory } from '@ui/search/useStoreItemSearch';
import { useEffect } from 'react';
import { stores } from '../stores';
import { type AssetCatalogueContent, type AssetsById, getAssetShortHeadersById } from './AssetCatalogue';
import type { AssetFilterChoices } from './AssetFilterChoices';
import { isEffectAsset } from './assetKinds';

const getAssetsById = memoizeLatest(
  (
    catalogue: AssetCatalogueContent | null,
    received: AssetShortHeader[] | null,
    /** The shop may be open before the extensions are loaded, which have the effects. */
    _knownEffectsCount: number,
  ) => getAssetShortHeadersById(catalogue, received),
);

/** Everything that the user can add: what is free, and what they bought. Null until it has loaded. */
export function useAssetShortHeaders(): AssetsById | null {
  const catalogue = useCatalogue(stores.assets);
  const received = useAuthenticatedUser(({ receivedAssetShortHeaders }) => receivedAssetShortHeaders);
  return getAssetsById(catalogue, received, catalogue?.effectShortHeaders.filter(isEffectAsset).length ?? 0);
}

type AssetSearch = IndexedSearch<AssetShortHeader>;

/** Assets are found by their own texts, and by the authors of their packs. */
const indexAssets = memoizeLatest((assets: AssetsById, packs: AssetStorePack[] | undefined): AssetSearch => {
  const authors = new Map(packs?.map((pack) => [pack.tag, pack.authors?.map(({ name }) => name).join(', ')]));
  return new IndexedSearch(Object.values(assets), ({ name, shortDescription, tags }) =>
    [name, shortDescription, tags.join(', '), authors.get(tags[0] ?? '')].filter(Boolean).join('\n'),
  );
});

/** Makes the index before the first search needs it. */
export function usePreparedAssetSearch(): void {
  const assets = useAssetShortHeaders();
  const packs = useStoreValue(stores.assets.store, ({ content }) => content?.publicAssetPacks);
  useEffect(() => {
    if (assets) whenIdle(() => indexAssets(assets, packs));
  }, [assets, packs]);
}

/** Null until the assets have loaded. */
export function useAssetSearch(): AssetSearch | null {
  const assets = useAssetShortHeaders();
  const packs = useStoreValue(stores.assets.store, ({ content }) => content?.publicAssetPacks);
  return assets && indexAssets(assets, packs);
}

type FilterChoices = ReturnType<AssetFilterChoices['getState']>;

const findAssets = memoizeLatest(
  (
    search: AssetSearch,
    searchText: string,
    chosenCategory: ChosenCategory | null,
    { packTypes: _, ...filters }: FilterChoices,
  ): AssetShortHeader[] => search.find({ searchText, chosenCategory, filters: Object.values(filters) }),
);

/**
 * What the current page of the store lists. It may be late while the user types, for the sake of the next key. Null
 * until the assets have loaded.
 */
export function useAssetSearchResults(): AssetShortHeader[] | null {
  const { navigator, assetFilters } = stores;
  const searchText = useLateStoreValue(navigator.store, (state) => state.searchText);
  const chosenCategory = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.chosenCategory);
  const choices = useStoreValue(assetFilters, (state) => state);
  const search = useAssetSearch();
  return search && findAssets(search, searchText, chosenCategory, choices);
}
