import type { ProductListingData } from '@editor/services/shop';
import { t } from '@foundation/i18n';
import { CheckIcon } from '@ui/icons/icons';
import { getProductPriceText } from './productPrices';

const OwnedLabel = () => (
  <span
    style={{
      display: 'inline-flex',
      alignItems: 'center',
      gap: 4,
      color: 'var(--theme-message-valid-color)',
    }}
  >
    <CheckIcon fontSize="inherit" />
    {t('Owned')}
  </span>
);

interface PriceTagProps {
  productListingData: ProductListingData;
  /** Its first price, unless it is for one license. */
  usageType?: string;
  owned: boolean;
  /** The price isn't asked, because the product comes with a bundle. */
  discountedPrice?: boolean;
}

export const PriceTag = ({ productListingData, usageType, owned, discountedPrice }: PriceTagProps) =>
  owned ? (
    <OwnedLabel />
  ) : (
    <span style={discountedPrice ? { textDecoration: 'line-through', opacity: 0.7 } : undefined}>
      {getProductPriceText(productListingData, usageType)}
    </span>
  );
