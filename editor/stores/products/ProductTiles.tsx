import type { ProductListingData, ProductType } from '@editor/services/shop';
import { t } from '@foundation/i18n';
import { CardGrid } from '@ui/cards/CardGrid';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { CardWidget } from '@ui/layout/CardWidget';
import { Text } from '@ui/text/Text';
import { useStores } from '../StoresContext';
import { useIsOwned } from './ownedProducts';
import { PriceTag } from './PriceTag';

const typeLabels: Partial<Record<ProductType, () => string>> = {
  ASSET_PACK: () => t('Asset pack'),
  GAME_TEMPLATE: () => t('Game template'),
  BUNDLE: () => t('Bundle'),
  COURSE: () => t('Course'),
};

/** Opens the pages of those products that have one in the store. */
export function useOpenProduct(): (listing: ProductListingData) => (() => void) | undefined {
  const { navigator } = useStores();
  return (listing) => {
    const pages: Partial<Record<ProductType, Parameters<typeof navigator.openInformationPage>[0]>> = {
      ASSET_PACK: { openedPrivateAssetPackListingData: listing },
      GAME_TEMPLATE: { openedPrivateGameTemplateListingData: listing },
      BUNDLE: { openedBundleListingData: listing },
    };
    const page = pages[listing.productType];
    return page && (() => navigator.openInformationPage(page));
  };
}

interface ProductTileProps {
  productListingData: ProductListingData;
  discountedPrice?: boolean;
  onOpen?(): void;
}

function ProductTile({ productListingData, discountedPrice, onOpen }: ProductTileProps) {
  const { id, name, productType, thumbnailUrls } = productListingData;
  return (
    <CardWidget id={`product-${id}`} size="large" disabled={!onOpen} onClick={onOpen}>
      <CardPicture src={thumbnailUrls[0] ?? ''} />
      <div style={{ padding: '6px 10px 10px' }}>
        <Text noMargin size="sub-title">
          {name}
        </Text>
        <span style={{ display: 'flex', justifyContent: 'space-between', gap: 8 }}>
          <Text noMargin color="secondary">
            {typeLabels[productType]?.()}
          </Text>
          <PriceTag
            productListingData={productListingData}
            owned={useIsOwned(productListingData)}
            discountedPrice={discountedPrice}
          />
        </span>
      </div>
    </CardWidget>
  );
}

interface ProductTilesProps {
  title: string;
  listings: readonly ProductListingData[];
  discountedPrice?: boolean;
}

/** Nothing without products. */
export function ProductTiles({ title, listings, discountedPrice }: ProductTilesProps) {
  const openProduct = useOpenProduct();
  const shown = listings.filter(({ productType }) => typeLabels[productType]);
  return (
    shown.length > 0 && (
      <section>
        <Text size="block-title">{title}</Text>
        <CardGrid>
          {shown.map((listing) => (
            <ProductTile
              key={listing.id}
              productListingData={listing}
              discountedPrice={discountedPrice}
              onOpen={openProduct(listing)}
            />
          ))}
        </CardGrid>
      </section>
    )
  );
}
