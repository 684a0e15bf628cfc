/*
 * Loads and lays out the page of one asset pack or game template. The listing, which the caller
 * already has, gives the name, prices and seller id; fetchDetails adds the full product, the
 * seller's profile and a link for trying it, and a Catalogue carries these through LoadedProduct
 * into LoadedPage. There, ownership decides between buttons that use the product and buttons that
 * buy it. A single selected usage type is shared by the license options, the purchase hook and the
 * buy buttons, so a choice made in one of them holds for all.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { UserAvatar } from '@editor/account/UserAvatar';
import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import { assetApi, type PrivateAssetPack, type PrivateGameTemplate } from '@editor/services/asset';
import { Catalogue } from '@editor/services/Catalogue';
import { gameApi } from '@editor/services/game';
import type { ProductListingData } from '@editor/services/shop';
import type { UserPublicProfile } from '@editor/services/user';
import { t } from '@foundation/i18n';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { StatusChip } from '@ui/chips/StatusChip';
import { UserLink } from '@ui/chips/UserLink';
import { MediaGallery, type MediaItem } from '@ui/media/MediaGallery';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import { BundlePromoCard } from '../bundles/BundlePromoCard';
import { OpenGameTemplateButton } from '../gameTemplates/OpenGameTemplateButton';
import { ScrollingPage } from '../navigation/ScrollingPage';
import { GiftButton } from '../purchases/GiftPurchaseDialog';
import { useIsOwned, useOwnedFirst, useOwnedLicense } from '../purchases/ownedProducts';
import { ProductLicenseOptions } from '../purchases/ProductLicenseOptions';
import { PurchaseProductButtons } from '../purchases/PurchaseProductButtons';
import { useCreditsPurchase, useProductPurchase } from '../purchases/useProductPurchase';
import { stores } from '../stores';
import { reportAssetPackBuyClick, reportGameTemplateBuyClick } from '../usageReports';
import { LoadedProduct } from './LoadedProduct';
import { ProductTiles } from './ProductTiles';
import { findPrice, getIncludedProductListingDatas } from './productPrices';
import { findContainers } from './shopProducts';
import { useProductListings } from './useProductListings';

type Product = PrivateAssetPack | PrivateGameTemplate;

interface ProductDetails {
  product: Product;
  /**
   * Null when the listing names no seller, or when no profile came back for the id.
   */
  seller: UserPublicProfile | null;
  /** Where the product can be tried. */
  previewLink: string | null;
}

/** A game that shows the product, as long as it is published. */
async function findShowcasedGame(id: string): Promise<string | null> {
  // A failed request only costs the link: it is logged and becomes null, so the rest of the page
  // still loads.
  const game = await gameApi('GET /public-game/:id', { path: { id } }).catch((error) => {
    console.error('Unable to load the game that shows a product:', error);
    return null;
  });
  // A game that was found but has no public build gives null as well. The id is encoded because it
  // becomes a segment of the path.
  return game?.publicWebBuildId ? `${getServiceUrl('gamesWebsite')}/games/${encodeURIComponent(id)}` : null;
}

/**
 * The product and the seller are requested side by side, while the showcased game has to wait,
 * since its id may come from the product. If one of the first two requests rejects, the whole load
 * fails and LoadedProduct shows the error; the game's request can't cause that, as its errors are
 * caught.
 */
async function fetchDetails(listing: ProductListingData): Promise<ProductDetails> {
  const { id, productType, sellerId } = listing;
  const path = { id };
  const [product, profiles] = await Promise.all([
    productType === 'GAME_TEMPLATE'
      ? assetApi('GET /game-template/:id', { path })
      : assetApi('GET /asset-pack/:id', { path }),
    getUserPublicProfilesByIds(sellerId ? [sellerId] : []),
  ]);
  // The listing's choice goes before the product's own. The `in` checks here and below narrow the
  // union, whose members don't all declare these fields.
  const gameId = listing.showcasedGameId || ('showcasedGameId' in product && product.showcasedGameId);
  const ownLink = ('gamePreviewLink' in product && product.gamePreviewLink) || null;
  // A showcased game replaces the product's own link even when it turns out to be unpublished: the
  // result is then null, not ownLink.
  const previewLink = gameId ? await findShowcasedGame(gameId) : ownLink;
  return { product, seller: profiles[sellerId] ?? null, previewLink };
}

/**
 * Pictures come before sounds, whatever the product has of either.
 */
function getProductMediaItems({ thumbnailUrls }: ProductListingData, product: Product): MediaItem[] {
  // The Set drops a thumbnail that is repeated among the previews and keeps the order of
  // insertion: thumbnail a with previews b, a, c gives a, b, c. Slicing, unlike reading index 0,
  // adds nothing when there is no thumbnail.
  const images = new Set([...thumbnailUrls.slice(0, 1), ...product.previewImageUrls]);
  const sounds = ('previewSoundUrls' in product && product.previewSoundUrls) || [];
  return [
    ...[...images].map((url) => ({ kind: 'image' as const, url })),
    ...sounds.map((url) => ({ kind: 'audio' as const, url })),
  ];
}

/** In the order in which a page counts them. All others are smart objects. */
const assetPackContentTypes: Record<string, (count: number) => string> = {
  // Each label is a function, so t runs when a page needs the text and knows the count, not once
  // when the module loads.
  sprite: (count) => t('{count} sprites', { count }),
  '9patch': (count) => t('{count} panel sprites', { count }),
  tiled: (count) => t('{count} tiled sprites', { count }),
  'Scene3D::Model3DObject': (count) => t('{count} 3D models', { count }),
  'TileMap::SimpleTileMap': (count) => t('{count} tile maps', { count }),
  'ParticleSystem::ParticleEmitter': (count) => t('{count} particle emitters', { count }),
  font: (count) => t('{count} fonts', { count }),
  bitmapFont: (count) => t('{count} bitmap fonts', { count }),
  audio: (count) => t('{count} audios', { count }),
};

/**
 * The lines follow the order of the table above, not that of the record: { audio: 2, sprite: 10,
 * x: 3, y: 1 } gives 10 sprites, 2 audios and 4 smart objects.
 */
function describeContent(content: Record<string, number>): string[] {
  // A type that is absent or has a count of 0 maps to an empty array, which flatMap removes, so no
  // line says "0 fonts".
  const known = Object.entries(assetPackContentTypes).flatMap(([type, describe]) =>
    content[type] ? describe(content[type]) : [],
  );
  // Adds up the counts of all types without a label of their own. Object.hasOwn is used because
  // `in` would also find inherited names such as toString and leave such a type out of the sum.
  const smartObjectsCount = Object.entries(content)
    .filter(([type]) => !Object.hasOwn(assetPackContentTypes, type))
    .reduce((sum, [, count]) => sum + count, 0);
  return smartObjectsCount > 0
    ? [...known, t('{smartObjectsCount} smart objects', { smartObjectsCount })]
    : known;
}

function reportBuyClick(
  { id, name, productType, prices }: ProductListingData,
  tag: string,
  usageType: string,
): void {
  // Without a price for this usage type, the value and the currency are undefined, and the click
  // is reported all the same.
  const price = findPrice(prices, usageType);
  const details = { usageType, priceValue: price?.value, priceCurrency: price?.currency };
  if (productType === 'GAME_TEMPLATE')
    reportGameTemplateBuyClick({
      gameTemplateId: id,
      gameTemplateName: name,
      gameTemplateTag: tag,
      ...details,
    });
  else
    reportAssetPackBuyClick({
      assetPackId: id,
      assetPackName: name,
      assetPackTag: tag,
      assetPackKind: 'private',
      ...details,
    });
}

/** The page of an asset pack or a game template that can be bought. Give it the product's id as its key. */
export function ProductInformationPage({ listing }: { listing: ProductListingData }) {
  // The catalogue has to survive renders, or each new one would start without what the last had
  // loaded. It depends on the listing object itself, so another object for the same product makes
  // a new catalogue.
  const details = useMemo(() => new Catalogue('product', 'asset', () => fetchDetails(listing)), [listing]);
  return (
    <LoadedProduct
      details={details}
      missingText={
        listing.productType === 'GAME_TEMPLATE'
          ? t('Game template not found - An error occurred, please try again later.')
          : t('Asset pack not found - An error occurred, please try again later.')
      }
    >
      {(content) => <LoadedPage listing={listing} {...content} />}
    </LoadedProduct>
  );
}

/**
 * Gets the details as plain props, so nothing in here has to deal with a product that is still
 * loading or has failed to load.
 */
function LoadedPage({
  listing,
  product,
  seller,
  previewLink,
}: ProductDetails & { listing: ProductListingData }) {
  // Starts with the license of the first price, or an empty string when there is none. The initial
  // value only counts on mount, which is why the page needs the product's id as its key: without
  // it, a choice made for one product would stay for the next.
  const [selectedUsageType, setSelectedUsageType] = useState(findPrice(listing.prices)?.usageType ?? '');
  const isOwned = useIsOwned(listing);
  const ownedLicense = useOwnedLicense(listing);
  // Until the listings are there, the empty array makes the product count as not listed, so the
  // gift button and the tiles of related products are absent at first and appear later.
  const listings = useProductListings() ?? [];
  const containers = useOwnedFirst(findContainers(listings, listing));
  const purchase = useProductPurchase(listing, selectedUsageType);
  const buyWithCredits = useCreditsPurchase();
  // A product can have this page without being among the shop's listings, for instance when only
  // its owners still see it. It then can't be given as a gift.
  const isListed = listings.some(({ id }) => id === listing.id);
  const giftButton = isListed && <GiftButton onClick={purchase.buyAsGift} />;
  // Products without a content record get no lines, and the whole section is left out.
  const contentLines = 'content' in product ? describeContent(product.content) : [];

  return (
    <ScrollingPage>
      <div
        style={{
          display: 'grid',
          gap: 16,
          gridTemplateColumns: 'repeat(auto-fit, minmax(min(100%, 320px), 1fr))',
        }}
      >
        <MediaGallery
          mediaItems={getProductMediaItems(listing, product)}
          altTextTemplate={t('{name}, preview {mediaIndex}', {
            name: listing.name,
            mediaIndex: '{mediaIndex}',
          })}
        />
        <div style={{ display: 'flex', flexDirection: 'column', gap: 12 }}>
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            <Text noMargin size="title">
              {listing.name}
            </Text>
            {isOwned && <StatusChip size="small" tone="success" label={t('OWNED')} />}
          </div>
          {seller && (
            <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
              <UserAvatar iconUrl={seller.iconUrl} />
              <UserLink user={seller} />
            </div>
          )}
          {/* Nothing is known about the license of a product that the user got without a purchase. */}
          {(!isOwned || ownedLicense) && (
            <>
              <div style={{ display: 'flex', alignItems: 'center' }}>
                <Text noMargin size="sub-title">
                  {t('Licensing')}
                </Text>
                <HelpButton helpPagePath="/asset-store/license-agreement" />
              </div>
              <ProductLicenseOptions
                value={ownedLicense ?? selectedUsageType}
                onChange={setSelectedUsageType}
                product={listing}
                ownedLicense={ownedLicense}
              />
            </>
          )}
          {isOwned ? (
            <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
              {listing.productType === 'ASSET_PACK' && <BrowseAssetsButton listing={listing} />}
              {listing.productType === 'GAME_TEMPLATE' && !listing.includedListableProductIds?.length && (
                <OpenGameTemplateButton id={listing.id} />
              )}
              {giftButton}
            </div>
          ) : (
            <PurchaseProductButtons
              productListingData={listing}
              selectedUsageType={selectedUsageType}
              onUsageTypeChange={setSelectedUsageType}
              onClickBuy={() => {
                // Reported before the purchase starts, so the click counts even if the user gives
                // up in the dialog. Buying with credits doesn't pass through here.
                reportBuyClick(listing, product.tag, selectedUsageType);
                purchase.buy();
              }}
              onClickBuyWithCredits={() => buyWithCredits(listing, selectedUsageType)}
              additionalButton={giftButton}
            />
          )}
          {!isOwned && previewLink && (
            <FlatButton
              primary
              label={t('Try it online')}
              onClick={() => EditorWindow.openExternalURL(previewLink)}
            />
          )}
        </div>
      </div>
      <MarkdownText source={product.longDescription} allowParagraphs />
      {contentLines.length > 0 && (
        <>
          <Text size="sub-title">{t('Content')}</Text>
          <ul style={{ margin: 0 }}>
            {contentLines.map((line) => (
              <li key={line}>{line}</li>
            ))}
          </ul>
        </>
      )}
      {containers.map((container) => (
        <BundlePromoCard
          key={container.id}
          bundleProductListingData={container}
          includedProductListingData={listing}
        />
      ))}
      <ProductTiles
        opensPage
        title={t('Included in this bundle')}
        products={getIncludedProductListingDatas(listing, listings) ?? []}
      />
      <ProductTiles
        opensPage
        title={t('From the same author')}
        products={listings.filter(
          ({ id, sellerId, productType }) =>
            id !== listing.id && sellerId === listing.sellerId && productType === listing.productType,
        )}
      />
      {purchase.dialog}
    </ScrollingPage>
  );
}

/** Only for packs that the user owns: their assets are in the store like all others. */
function BrowseAssetsButton({ listing }: { listing: ProductListingData }) {
  const { navigator } = stores;
  // The navigator needs the received pack, not the listing. While the user's packs aren't loaded,
  // or this one isn't among them, the result is undefined and no button is shown, even if the
  // product counts as owned.
  const pack = useAuthenticatedUser(({ receivedAssetPacks }) =>
    receivedAssetPacks?.find(({ id }) => id === listing.id),
  );
  return (
    pack && (
      <RaisedButton
        primary
        id="open-asset_pack"
        label={t('Browse assets')}
        onClick={() => navigator.openPackPage(pack)}
      />
    )
  );
}
