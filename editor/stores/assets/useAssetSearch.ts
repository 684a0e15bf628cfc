import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { AssetShortHeader, AssetStorePack } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import { useStoreValue } from '@foundation/Store';
import type { SearchFilter } from '@ui/search/TagFilter';
import { useIndexedSearch } from '@ui/search/useIndexedSearch';
import type { ChosenCategory } from '@ui/search/useSearchFilters';
import { useMemo } from 'react';
import { useStores } from '../StoresContext';
import { type AssetsById, getAssetShortHeadersById } from './AssetCatalogue';

/** Everything that the user can add: what is free, and what they bought. Null until it has loaded. */
export function useAssetShortHeaders(): AssetsById | null {
  const catalogue = useCatalogue(useStores().assets);
  const received = useAuthenticatedUser(({ receivedAssetShortHeaders }) => receivedAssetShortHeaders);
  return useMemo(() => catalogue && getAssetShortHeadersById(catalogue, received), [catalogue, received]);
}

/** The texts by which assets are found, with the authors of their packs. */
function useSearchableText(): (asset: AssetShortHeader) => string {
  const packs = useStoreValue(useStores().assets.store, ({ content }) => content?.publicAssetPacks);
  return useMemo(() => {
    const authors = new Map(
      packs?.map((pack: AssetStorePack) => [pack.tag, pack.authors?.map(({ name }) => name).join(', ')]),
    );
    return ({ name, shortDescription, tags }: AssetShortHeader) =>
      [name, shortDescription, tags.join(', '), authors.get(tags[0] ?? '')].filter(Boolean).join('\n');
  }, [packs]);
}

interface AssetSearch {
  searchText: string;
  chosenCategory: ChosenCategory | null;
  /** Keep the list memoized: it is applied to all assets. */
  filters?: SearchFilter<AssetShortHeader>[];
}

/** Null until the assets have loaded. */
export const useAssetSearch = ({
  searchText,
  chosenCategory,
  filters,
}: AssetSearch): AssetShortHeader[] | null =>
  useIndexedSearch(useAssetShortHeaders(), useSearchableText(), searchText, chosenCategory, null, filters);

/** What the current page of the store lists. */
export function useAssetSearchResults(): AssetShortHeader[] | null {
  const { navigator, assetFilters } = useStores();
  const searchText = useStoreValue(navigator.store, (state) => state.searchText);
  const chosenCategory = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.chosenCategory);
  const choices = useStoreValue(assetFilters, (state) => state);
  const filters = useMemo(
    () => [
      choices.animatedFilter,
      choices.viewpointFilter,
      choices.dimensionFilter,
      choices.objectTypeFilter,
      choices.colorFilter,
      choices.licenseFilter,
      choices.assetSwappingFilter,
    ],
    [choices],
  );
  return useAssetSearch({ searchText, chosenCategory, filters });
}
