import type { ProductListingData } from '@editor/services/shop';
import { t } from '@foundation/i18n';
import { Surface } from '@ui/layout/Surface';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';

/** The first picture of a product, if it has one. */
export const ProductThumbnail = ({ product }: { product: ProductListingData }) => {
  const [url] = product.thumbnailUrls ?? [];
  return url ? (
    <Surface
      variant="outlined"
      background="light"
      style={{ width: '100%', maxWidth: 400, aspectRatio: '16 / 9', borderRadius: 8, overflow: 'hidden' }}
    >
      <UsageTaggedImage
        src={url}
        alt={t('Preview image of product {name}', { name: product.name })}
        style={{ width: '100%', height: '100%', objectFit: 'contain' }}
      />
    </Surface>
  ) : null;
};
