/** What the user owns of the store's products. */
import { type AuthenticatedUserState, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { UserData, UserDataField } from '@editor/account/userData';
import type { ProductListingData, ProductType, Purchase } from '@editor/services/shop';

interface ReceivedProduct {
  id: string;
  includedPackIds?: string[];
  includedTemplateIds?: string[];
  includedProducts?: { productId: string; usageType: string }[];
}

export type ReceivedProducts = Pick<
  UserData,
  'receivedAssetPacks' | 'receivedGameTemplates' | 'receivedBundles'
>;
type OwnedProducts = ReceivedProducts &
  Pick<UserData, 'assetPackPurchases' | 'gameTemplatePurchases' | 'bundlePurchases'>;

const listReceived = (user: ReceivedProducts): ReceivedProduct[] => [
  ...(user.receivedAssetPacks ?? []),
  ...(user.receivedGameTemplates ?? []),
  ...(user.receivedBundles ?? []),
];

export const isProductReceived = (user: ReceivedProducts, productId: string): boolean =>
  listReceived(user).some(({ id }) => id === productId);

/** What tells whether the user owns a product, alone or in a bundle. Credits are bought again and again. */
const fieldsByType: Partial<Record<ProductType, readonly UserDataField[]>> = {
  ASSET_PACK: ['receivedAssetPacks', 'assetPackPurchases', 'receivedBundles', 'bundlePurchases'],
  GAME_TEMPLATE: ['receivedGameTemplates', 'gameTemplatePurchases', 'receivedBundles', 'bundlePurchases'],
  COURSE: ['coursePurchases', 'receivedBundles', 'bundlePurchases'],
  BUNDLE: ['receivedBundles', 'bundlePurchases'],
};
export const getOwnershipFields = ({ productType }: Pick<ProductListingData, 'productType'>) =>
  fieldsByType[productType] ?? [];

/** In milliseconds. What isn't unlocked by then was given back, or needs the support. */
const longestUnlocking = 24 * 3600 * 1000;

type PaidProducts = OwnedProducts & Pick<UserData, 'coursePurchases'>;

const findPurchase = (user: PaidProducts, { id }: Pick<ProductListingData, 'id'>): Purchase | undefined =>
  [user.assetPackPurchases, user.gameTemplatePurchases, user.coursePurchases, user.bundlePurchases]
    .flatMap((list) => list ?? [])
    .filter(({ productId }) => productId === id)
    .sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt))[0];

/**
 * Whether the user has paid for it, alone or in a bundle: the store may know that before the product is unlocked.
 */
export function isProductPaidFor(
  user: PaidProducts,
  product: Pick<ProductListingData, 'id' | 'productType'>,
): boolean {
  if (product.productType === 'CREDITS_PACKAGE') return false;
  const isInBundle = user.receivedBundles?.some(({ includedProducts }) =>
    includedProducts?.some(({ productId }) => productId === product.id),
  );
  const purchase = findPurchase(user, product);
  return !!isInBundle || (!!purchase && Date.now() - Date.parse(purchase.createdAt) < longestUnlocking);
}

/** Whether a payment may be one too many: the user has paid before, or the store can't tell. */
export const mayOwnProduct = (user: AuthenticatedUserState, product: ProductListingData): boolean =>
  getOwnershipFields(product).some((field) => user.loadErrors[field]) ||
  (product.productType !== 'CREDITS_PACKAGE' && !!findPurchase(user, product));

/** The license under which the user bought the product, or the bundle that has it. Null when there is none. */
export function getProductPurchaseUsageType(user: OwnedProducts, productId: string): string | null {
  if (!isProductReceived(user, productId)) return null;
  const purchases = [user.assetPackPurchases, user.gameTemplatePurchases, user.bundlePurchases].flatMap(
    (list) => list ?? [],
  );
  const findUsageType = (id: string) => purchases.find((purchase) => purchase.productId === id)?.usageType;
  const own = findUsageType(productId);
  if (own) return own;
  const containers = listReceived(user).filter(
    ({ includedPackIds = [], includedTemplateIds = [], includedProducts = [] }) =>
      [
        ...includedPackIds,
        ...includedTemplateIds,
        ...includedProducts.map((each) => each.productId),
      ].includes(productId),
  );
  const bought = containers.find(({ id }) => findUsageType(id));
  if (!bought) return null;
  const included = bought.includedProducts?.find((each) => each.productId === productId);
  return included?.usageType ?? findUsageType(bought.id) ?? null;
}

export const useIsOwned = ({ id }: ProductListingData): boolean =>
  useAuthenticatedUser((user) => isProductReceived(user, id));

export const useOwnedLicense = ({ id }: ProductListingData): string | null =>
  useAuthenticatedUser((user) => getProductPurchaseUsageType(user, id));

/** What the user has comes first. */
export function useOwnedFirst(products: readonly ProductListingData[]): ProductListingData[] {
  const receivedAssetPacks = useAuthenticatedUser((user) => user.receivedAssetPacks);
  const receivedGameTemplates = useAuthenticatedUser((user) => user.receivedGameTemplates);
  const receivedBundles = useAuthenticatedUser((user) => user.receivedBundles);
  const received = { receivedAssetPacks, receivedGameTemplates, receivedBundles };
  const isOwned = ({ id }: ProductListingData) => isProductReceived(received, id);
  return [...products.filter(isOwned), ...products.filter((product) => !isOwned(product))];
}
