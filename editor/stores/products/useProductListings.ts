import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import { makeWordsMatcher } from '@ui/search/IndexedSearch';
import { useMemo } from 'react';
import { AssetPackTypeFilter, type PackTypes } from '../assets/searchFilters';
import { isProductReceived } from '../purchases/ownedProducts';
import { stores } from '../stores';
import { addUnlistedProducts, arrangeProducts, type ShopProducts } from './shopProducts';
import { useAreSalesHidden } from './useAreSalesHidden';

/** All products that have a page in the store: bundles first, for they save something. Null until they are there. */
export function useProductListings(isShown = true): readonly ProductListingData[] | null {
  const bundles = useCatalogue(stores.bundles, isShown);
  const gameTemplates = useCatalogue(stores.gameTemplates, isShown);
  const assetPacks = useCatalogue(stores.assetPackListings, isShown);
  return useMemo(
    () => (bundles && gameTemplates && assetPacks ? [...bundles, ...gameTemplates, ...assetPacks] : null),
    [bundles, gameTemplates, assetPacks],
  );
}

interface ShopSearch {
  category?: string | null;
  searchText?: string;
  /** Which packs and bundles to show. With some chosen, no templates are. */
  packTypes?: PackTypes;
  /** Leaves out what isn't made of assets. */
  onlyShowAssets?: boolean;
  /** Otherwise, nothing is loaded for it. */
  isShown?: boolean;
}

/** What the shop shows of all its products. Null until they are there. */
export function useShopProducts({
  category,
  searchText = '',
  packTypes,
  onlyShowAssets = false,
  isShown,
}: ShopSearch): ShopProducts | null {
  const listings = useProductListings(isShown);
  const freePacks = useCatalogue(stores.assets)?.publicAssetPacks;
  const receivedAssetPacks = useAuthenticatedUser((state) => state.receivedAssetPacks);
  const receivedGameTemplates = useAuthenticatedUser((state) => state.receivedGameTemplates);
  const receivedBundles = useAuthenticatedUser((state) => state.receivedBundles);
  const areSalesHidden = useAreSalesHidden();
  return useMemo(() => {
    if (!listings || !freePacks) return null;
    const packFilter = new AssetPackTypeFilter(packTypes, [
      ...(receivedAssetPacks ?? []),
      ...(receivedBundles ?? []),
    ]);
    const received = { receivedAssetPacks, receivedGameTemplates, receivedBundles };
    const matches = makeWordsMatcher(searchText);
    const isWanted = (listing: ProductListingData) =>
      (!onlyShowAssets || listing.productType === 'ASSET_PACK') &&
      (listing.productType === 'GAME_TEMPLATE'
        ? !packFilter.hasFilters()
        : packFilter.getPertinence(listing) > 0);
    return arrangeProducts({
      listings: addUnlistedProducts(areSalesHidden ? [] : listings, received).filter(
        (listing) =>
          isWanted(listing) && matches([listing.name, listing.description, ...listing.categories].join('\n')),
      ),
      freePacks: freePacks.filter(
        (pack) =>
          packFilter.getPertinence(pack) > 0 &&
          matches([pack.name, pack.tag, ...(pack.authors ?? []).map(({ name }) => name)].join('\n')),
      ),
      isOwned: ({ id }) => isProductReceived(received, id),
      category,
    });
  }, [
    listings,
    freePacks,
    receivedAssetPacks,
    receivedGameTemplates,
    receivedBundles,
    areSalesHidden,
    searchText,
    packTypes,
    onlyShowAssets,
    category,
  ]);
}
