import type { ProductListingData } from '@editor/services/shop';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Surface } from '@ui/layout/Surface';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { Text } from '@ui/text/Text';
import { useOpenProduct } from '../products/ProductTiles';
import { getProductPriceText } from '../products/productPrices';
import { useIsOwned } from '../purchases/ownedProducts';

interface BundlePromoCardProps {
  bundleProductListingData: ProductListingData;
  /** What the user looks at. */
  includedProductListingData: ProductListingData;
}

/** Tells that a product comes with another one. */
export function BundlePromoCard({
  bundleProductListingData: bundle,
  includedProductListingData: included,
}: BundlePromoCardProps) {
  const owned = useIsOwned(bundle);
  const openProduct = useOpenProduct(true);
  const Button = owned ? RaisedButton : FlatButton;
  return (
    <Surface
      variant="outlined"
      background="medium"
      style={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 16,
        margin: '16px 0',
        padding: 12,
        borderRadius: 8,
        borderColor: 'var(--theme-secondary-color)',
      }}
    >
      <ImageWithFallback
        src={bundle.thumbnailUrls[0]}
        alt=""
        style={{ width: 200, aspectRatio: '16 / 9', objectFit: 'cover', borderRadius: 4 }}
      />
      <div style={{ flex: '1 1 200px' }}>
        <Text noMargin size="sub-title">
          {owned ? t('You already own {0}!', { 0: bundle.name }) : t('Get {0}!', { 0: bundle.name })}
        </Text>
        <Text noMargin>
          {owned
            ? t('{0} is included in the bundle {1}.', { 0: included.name, 1: bundle.name })
            : t('{0} is included in this bundle for {1} !', {
                0: included.name,
                1: getProductPriceText(bundle),
              })}
        </Text>
      </div>
      <Button primary label={t('See this bundle')} onClick={openProduct(bundle)} />
    </Surface>
  );
}
