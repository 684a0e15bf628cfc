import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import { useMemo } from 'react';
import { useStores } from '../StoresContext';

/** All products that have a page in the store: bundles first, for they save something. Null until they are there. */
export function useProductListings(): readonly ProductListingData[] | null {
  const stores = useStores();
  const bundles = useCatalogue(stores.bundles);
  const gameTemplates = useCatalogue(stores.gameTemplates);
  const assets = useCatalogue(stores.assets);
  return useMemo(
    () =>
      bundles && gameTemplates && assets
        ? [...bundles, ...gameTemplates, ...assets.privateAssetPackListingDatas]
        : null,
    [bundles, gameTemplates, assets],
  );
}

export const findContainers = (
  listings: readonly ProductListingData[],
  { id }: ProductListingData,
): ProductListingData[] =>
  listings.filter(
    ({ includedListableProductIds = [], includedListableProducts = [] }) =>
      includedListableProductIds.includes(id) ||
      includedListableProducts.some(({ productId }) => productId === id),
  );
