/*
 * Turns listings and public asset packs into a titled grid of shop tiles and decides what a click
 * on each does. ProductTiles tells the two kinds apart by their productType field. A product's
 * tile works out its name, note, price and ribbon from the listing and from whether the user owns
 * it, and takes its click from the caller or else from useOpenProduct. Opening a pack or a store
 * page is reported just before the navigation.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { AssetStorePack } from '@editor/services/asset';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { RouterContext } from '@editor/workbench/RouterContext';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { CardGrid } from '@ui/cards/CardGrid';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { Gem } from 'lucide-react';
import { memo, type ReactNode, useContext } from 'react';
import { useIsOwned } from '../purchases/ownedProducts';
import { stores } from '../stores';
import { reportAssetPackOpened, reportProductOpened } from '../usageReports';
import { PriceTag } from './PriceTag';
import { defaultUsageType, findPrice } from './productPrices';
import { ShopTile } from './ShopTile';

const ClaimIcon = outlineIcon(Gem);

/**
 * Used as the note of a product without a description. A type that isn't listed here gets no note.
 */
const typeLabels: Partial<Record<ProductType, () => string>> = {
  ASSET_PACK: () => t('Asset pack'),
  GAME_TEMPLATE: () => t('Game template'),
  BUNDLE: () => t('Bundle'),
  COURSE: () => t('Course'),
};

/** Opens the pages of those products that have one. Of a pack that the user owns, it shows the assets. */
export function useOpenProduct(opensPage = false): (listing: ProductListingData) => (() => void) | undefined {
  const { navigator } = stores;
  const user = useContext(AuthenticatedUserContext);
  const { navigateToRoute } = useContext(RouterContext);
  return (listing) => {
    // Courses have no page in the store. They open in the learn section, whatever opensPage says,
    // and without a report.
    if (listing.productType === 'COURSE') return () => navigateToRoute('learn', { 'course-id': listing.id });
    const pages: Partial<Record<ProductType, Parameters<typeof navigator.openInformationPage>[0]>> = {
      ASSET_PACK: { openedPrivateAssetPackListingData: listing },
      GAME_TEMPLATE: { openedPrivateGameTemplateListingData: listing },
      BUNDLE: { openedBundleListingData: listing },
    };
    const page = pages[listing.productType];
    // Types without a page give no handler at all, and a tile without a handler is disabled. That
    // is why this is checked here and not on the click.
    if (!page) return undefined;
    return () => {
      // Read from the store at the time of the click, so a pack that was received after the last
      // render already counts, and the tile needn't render again when the user's packs change.
      const pack = user.store.getState().receivedAssetPacks?.find(({ id }) => id === listing.id);
      // The assets are shown directly only for a received pack without other packs in it. One that
      // includes packs goes to its page, as does everything the user hasn't received.
      if (pack && !opensPage && !pack.includedPackIds?.length) {
        reportAssetPackOpened({
          assetPackName: pack.name,
          assetPackTag: null,
          assetPackId: pack.id,
          assetPackKind: 'private',
        });
        navigator.openPackPage(pack, { clearSearchText: true });
        return;
      }
      const { id: productId, name: productName, productType, prices } = listing;
      // The report names the default price, even where the tile shows that of another license.
      // Without a default price, value and currency are undefined.
      const price = findPrice(prices, defaultUsageType);
      const details = { productId, productName, productType };
      reportProductOpened({ ...details, priceValue: price?.value, priceCurrency: price?.currency });
      navigator.openInformationPage(page, { clearSearchText: true });
    };
  };
}

interface ProductTileProps {
  productListingData: ProductListingData;
  /**
   * The bundle in which the product is shown. It strikes out the product's price and tells which
   * license that price is for.
   */
  bundle?: ProductListingData;
  disabled?: boolean;
  /** Also of a pack that the user owns, whose assets are shown otherwise. */
  opensPage?: boolean;
  /**
   * Replaces the opening of the product's page. A disabled tile ignores it.
   */
  onSelect?: (listing: ProductListingData) => void;
}

/**
 * Renders again only when a prop or something its hooks read has changed. An onSelect that is
 * created anew on each render of the parent undoes this.
 */
export const ProductTile = memo(function ProductTile({
  productListingData,
  bundle,
  disabled,
  opensPage,
  onSelect,
}: ProductTileProps) {
  const openProduct = useOpenProduct(opensPage);
  const { id, name, nameByLocale, productType, thumbnailUrls, redeemConditions } = productListingData;
  const isOwned = useIsOwned(productListingData);
  // Undefined outside a bundle, and the price tag then falls back to the first price. In a bundle
  // that includes the product with the usage type "commercial", it shows the commercial price.
  const included = bundle?.includedListableProducts?.find(({ productId }) => productId === id);
  return (
    <ShopTile
      id={`product-${id}`}
      imageUrl={thumbnailUrls[0]}
      name={selectLocalizedText(i18n, nameByLocale) || name}
      note={productListingData.description || typeLabels[productType]?.()}
      price={
        <PriceTag
          productListingData={productListingData}
          usageType={included?.usageType}
          owned={isOwned}
          discountedPrice={!!bundle}
        />
      }
      ribbon={
        redeemConditions &&
        !isOwned && (
          <>
            <ClaimIcon fontSize="inherit" />{' '}
            {productType === 'GAME_TEMPLATE' ? t('Claim this template') : t('Claim this pack')}
          </>
        )
      }
      onSelect={
        disabled ? undefined : onSelect ? () => onSelect(productListingData) : openProduct(productListingData)
      }
    />
  );
});

/** A pack that is free, or sold elsewhere. */
const PublicAssetPackTile = memo(function PublicAssetPackTile({ assetPack }: { assetPack: AssetStorePack }) {
  const { navigator } = stores;
  // The price is a ready-made text. With 12 assets and "$5" the note reads "12 Assets - $5";
  // without a price it is just "12 Assets", and the corner says that the pack is free.
  const { name, tag, assetsCount, userFriendlyPrice, externalWebLink } = assetPack;
  return (
    <ShopTile
      id={`asset-pack-${tag}`}
      imageUrl={assetPack.thumbnailUrl}
      name={name}
      note={[t('{0} Assets', { 0: assetsCount }), userFriendlyPrice].filter(Boolean).join(' - ')}
      price={!userFriendlyPrice && t('Free')}
      onSelect={() => {
        // Comes before the choice below, so packs that open on another website are counted too.
        reportAssetPackOpened({
          assetPackName: name,
          assetPackTag: tag,
          assetPackId: null,
          assetPackKind: 'public',
        });
        // A link to another website goes before the pack's own page in the store.
        if (externalWebLink) EditorWindow.openExternalURL(externalWebLink);
        else navigator.openPackPage(assetPack, { clearSearchText: true });
      }}
    />
  );
});

interface ProductTilesProps {
  title?: ReactNode;
  /** Free packs may stand among them. */
  products: readonly (ProductListingData | AssetStorePack)[];
  /** What they come with, and nobody has to pay their own prices. */
  bundle?: ProductListingData;
  /** They can't be opened. */
  disabled?: boolean;
  opensPage?: boolean;
  /** What a click on a product does. Without it, its page in the store opens. */
  onSelect?: (listing: ProductListingData) => void;
}

/** Nothing without products. */
export const ProductTiles = ({ title, products, ...tileProps }: ProductTilesProps) =>
  products.length > 0 && (
    <section style={{ marginBottom: 20 }}>
      {title && <Text size="block-title">{title}</Text>}
      <CardGrid>
        {products.map((product) =>
          'productType' in product ? (
            <ProductTile key={product.id} productListingData={product} {...tileProps} />
          ) : (
            <PublicAssetPackTile key={product.tag} assetPack={product} />
          ),
        )}
      </CardGrid>
    </section>
  );
