/*
 * Chooses the information page for what a store page has opened: an asset pack goes before a game
 * template, and both go before a bundle.
 */
import { BundleInformationPage } from '../bundles/BundleInformationPage';
import type { StorePage } from '../navigation/StorePage';
import { ProductInformationPage } from './ProductInformationPage';

const getOpenedProduct = (page: StorePage) =>
  page.openedPrivateAssetPackListingData ?? page.openedPrivateGameTemplateListingData;

/** Whether the page shows something that can be bought. */
export const isProductPage = (page: StorePage): boolean =>
  !!(getOpenedProduct(page) ?? page.openedBundleListingData);

export function ProductPage({ page }: { page: StorePage }) {
  const product = getOpenedProduct(page);
  // The key mounts a new page for another product, so a selected license isn't carried over.
  if (product) return <ProductInformationPage key={product.id} listing={product} />;
  const bundle = page.openedBundleListingData;
  return bundle && <BundleInformationPage key={bundle.id} listing={bundle} />;
}
