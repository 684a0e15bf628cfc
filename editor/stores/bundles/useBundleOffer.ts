import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData } from '@editor/services/shop';
import {
  formatProductPrice,
  getBundleValue,
  getIncludedProductListingDatas,
  getSavingsPercentage,
} from '../products/productPrices';
import { useProductListings } from '../products/useProductListings';
import { stores } from '../stores';

interface BundleOffer {
  included: ProductListingData[];
  /** What the contents cost one by one. */
  totalValue: string;
  /** As in "40%". */
  savings: string | null;
}

/** What is in a bundle, and what it saves. Null until all of it is known: sums are only shown once they are whole. */
export function useBundleOffer(bundle: ProductListingData | undefined): BundleOffer | null {
  const products = useProductListings();
  const courses = useCatalogue(stores.courseListings);
  const packages = useCatalogue(stores.creditsPackages);
  if (!bundle || !products || !courses || !packages) return null;
  const included = getIncludedProductListingDatas(bundle, [...products, ...courses, ...packages]) ?? [];
  const value = getBundleValue(bundle, included);
  return {
    included,
    totalValue: formatProductPrice(value.totalPrice, value.currencyCode),
    savings: getSavingsPercentage(value),
  };
}
