/** What products cost, and what bundles save. All amounts are in cents. */
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { i18n } from '@foundation/i18n';

/** Bundles and packages of credits are only sold under this one. */
export const defaultUsageType = 'default';

/** The first price, unless it has to be for one license. Prices in credits work alike. */
export const findPrice = <Price extends { usageType: string }>(
  prices: readonly Price[] | undefined,
  usageType?: string,
): Price | undefined =>
  usageType === undefined ? prices?.[0] : prices?.find((price) => price.usageType === usageType);

export function formatProductPrice(value: number, currency: string): string {
  const amount = i18n.number(value / 100, { minimumFractionDigits: 2, maximumFractionDigits: 2 });
  return `${currency === 'USD' ? '$' : '€'}\u00A0${amount.replace(/\D00$/, '')}`;
}

/** Empty for a product that isn't sold that way. */
export function getProductPriceText({ prices }: ProductListingData, usageType?: string): string {
  const price = findPrice(prices, usageType);
  return price ? formatProductPrice(price.value, price.currency) : '';
}

/** Ids without a listing are left out. Null for a product that contains no others. */
export function getIncludedProductListingDatas(
  { includedListableProductIds, includedListableProducts }: ProductListingData,
  listings: readonly ProductListingData[],
): ProductListingData[] | null {
  const ids = includedListableProductIds ?? includedListableProducts?.map(({ productId }) => productId);
  return ids?.flatMap((id) => listings.find((listing) => listing.id === id) ?? []) ?? null;
}

interface BundleValue {
  /** What the contents cost one by one. */
  totalPrice: number;
  bundlePrice: number;
  currencyCode: string;
}

/** With a type, only contents of this type count. */
export function getBundleValue(
  bundle: ProductListingData,
  included: readonly ProductListingData[],
  type?: ProductType,
): BundleValue {
  const price = findPrice(bundle.prices, defaultUsageType);
  const totalPrice = (bundle.includedListableProducts ?? [])
    .filter(({ productType }) => !type || productType === type)
    .map(({ productId, usageType }) =>
      findPrice(included.find(({ id }) => id === productId)?.prices, usageType),
    )
    .reduce((sum, each) => sum + (each?.value ?? 0), 0);
  return { totalPrice, bundlePrice: price?.value ?? 0, currencyCode: price?.currency ?? 'USD' };
}

/** As in "40%". Null when the contents are free. */
export const getSavingsPercentage = ({ totalPrice, bundlePrice }: BundleValue): string | null =>
  totalPrice > 0 ? `${Math.round((100 * (totalPrice - bundlePrice)) / totalPrice)}%` : null;
