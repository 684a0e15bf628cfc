/** What the shop shows, and in which order. */
import type { AssetStorePack, Bundle, PrivateAssetPack, PrivateGameTemplate } from '@editor/services/asset';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import type { ReceivedProducts } from '../purchases/ownedProducts';

/** A product that the user owns, as if the shop still had it. */
function toListing(
  product: PrivateAssetPack | PrivateGameTemplate | Bundle,
  productType: ProductType,
): ProductListingData {
  const { id, name, longDescription: description, previewImageUrls: thumbnailUrls } = product;
  const includedIds =
    ('includedPackIds' in product && product.includedPackIds) ||
    ('includedTemplateIds' in product && product.includedTemplateIds);
  return {
    ...{ id, name, description, thumbnailUrls, productType },
    listing: productType,
    categories: [],
    sellerId: '',
    isSellerVarnoth: true,
    prices: [],
    createdAt: '',
    updatedAt: '',
    ...('nameByLocale' in product && { nameByLocale: product.nameByLocale }),
    ...('includedProducts' in product && {
      includedListableProducts: product.includedProducts as ProductListingData['includedListableProducts'],
    }),
    ...(includedIds && { includedListableProductIds: includedIds }),
  };
}

/** What is sold, and what the user has that isn't sold any more. */
export function addUnlistedProducts(
  listings: readonly ProductListingData[],
  { receivedAssetPacks, receivedGameTemplates, receivedBundles }: ReceivedProducts,
): ProductListingData[] {
  const listedIds = new Set(listings.map(({ id }) => id));
  const received = [
    ...(receivedBundles ?? []).map((bundle) => toListing(bundle, 'BUNDLE')),
    ...(receivedGameTemplates ?? []).map((template) => toListing(template, 'GAME_TEMPLATE')),
    ...(receivedAssetPacks ?? []).map((pack) => toListing(pack, 'ASSET_PACK')),
  ];
  return [...listings, ...received.filter(({ id }) => !listedIds.has(id))];
}

/** Takes some of the first list, then some of the second, until both are used up. */
export function interleaveLists<First, Second>(
  first: readonly First[],
  second: readonly Second[],
  firstCount: number,
  secondCount: number,
): (First | Second)[] {
  const rounds = Math.ceil(Math.max(first.length / firstCount, second.length / secondCount));
  return Array.from({ length: rounds }, (_, round) => [
    ...first.slice(round * firstCount, (round + 1) * firstCount),
    ...second.slice(round * secondCount, (round + 1) * secondCount),
  ]).flat();
}

export interface ShopProducts {
  bundles: ProductListingData[];
  gameTemplates: ProductListingData[];
  /** Several packs at one price. */
  assetPackBundles: ProductListingData[];
  assetPacks: (ProductListingData | AssetStorePack)[];
}

interface ShopContent {
  listings: readonly ProductListingData[];
  freePacks: readonly AssetStorePack[];
  isOwned(listing: ProductListingData): boolean;
  /** Null for all. */
  category?: string | null;
}

/** What the user owns comes first, and free packs stand among those that are sold. */
export function arrangeProducts({
  listings,
  freePacks,
  isOwned,
  category = null,
}: ShopContent): ShopProducts {
  const isInCategory = ({ categories = [] }: Pick<AssetStorePack, 'categories'>) =>
    category === null || categories.includes(category);
  const shown = listings.filter((listing) =>
    listing.productType === 'GAME_TEMPLATE'
      ? category === null || category === 'game-template'
      : // What isn't sold any more has no category.
        isInCategory(listing) || listing.prices.length === 0,
  );
  const ownedFirst = (type: ProductType, isPackBundle = false) => {
    const ofType = shown.filter(
      ({ productType, includedListableProductIds }) =>
        productType === type &&
        (type !== 'ASSET_PACK' || !!includedListableProductIds?.length === isPackBundle),
    );
    return [ofType.filter(isOwned), ofType.filter((listing) => !isOwned(listing))] as const;
  };
  const [ownedPacks, otherPacks] = ownedFirst('ASSET_PACK');
  return {
    bundles: ownedFirst('BUNDLE').flat(),
    gameTemplates: ownedFirst('GAME_TEMPLATE').flat(),
    assetPackBundles: ownedFirst('ASSET_PACK', true).flat(),
    assetPacks: [...ownedPacks, ...interleaveLists(otherPacks, freePacks.filter(isInCategory), 2, 1)],
  };
}

/** The products that have it in them: bundles first. */
export function findContainers(
  listings: readonly ProductListingData[],
  { id }: ProductListingData,
): ProductListingData[] {
  const containers = listings.filter(
    ({ includedListableProductIds = [], includedListableProducts = [] }) =>
      includedListableProductIds.includes(id) ||
      includedListableProducts.some(({ productId }) => productId === id),
  );
  const isBundle = ({ productType }: ProductListingData) => productType === 'BUNDLE';
  return [...containers.filter(isBundle), ...containers.filter((each) => !isBundle(each))];
}
