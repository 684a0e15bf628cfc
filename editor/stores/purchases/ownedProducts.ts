/** What the user owns of the store's products. */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { UserData } from '@editor/account/userData';
import type { ProductListingData } from '@editor/services/shop';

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

/**
 * Whether the user has paid for it, alone or in a bundle: the store may know that before the product is unlocked. Credits are
 * bought again and again.
 */
export const isProductPaidFor = (
  user: OwnedProducts & Pick<UserData, 'coursePurchases'>,
  { id, productType }: Pick<ProductListingData, 'id' | 'productType'>,
): boolean =>
  productType !== 'CREDITS_PACKAGE' &&
  [
    user.assetPackPurchases,
    user.gameTemplatePurchases,
    user.coursePurchases,
    user.bundlePurchases,
    ...(user.receivedBundles ?? []).map(({ includedProducts }) => includedProducts),
  ].some((list) => list?.some(({ productId }) => productId === id));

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
