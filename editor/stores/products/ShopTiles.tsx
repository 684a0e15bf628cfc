import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { ProductTiles } from './ProductTiles';
import { useProductListings } from './useProductListings';

/** All that can be bought. Schools can hide it from their students. */
export function ShopTiles() {
  const listings = useProductListings();
  const isHidden = useAuthenticatedUser(
    ({ limits }) => limits?.capabilities.classrooms?.hidePremiumProducts ?? false,
  );
  return !isHidden && <ProductTiles title={t('Premium packs')} listings={listings ?? []} />;
}
