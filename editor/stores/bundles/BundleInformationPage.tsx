import { assetApi, type Bundle } from '@editor/services/asset';
import { Catalogue } from '@editor/services/Catalogue';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { StatusChip } from '@ui/chips/StatusChip';
import { Surface } from '@ui/layout/Surface';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { type ReactNode, useMemo } from 'react';
import { getIncludedCreditsAmount } from '../credits/creditsPackages';
import { ScrollingPage } from '../navigation/ScrollingPage';
import { LoadedProduct } from '../products/LoadedProduct';
import { ProductTiles } from '../products/ProductTiles';
import { defaultUsageType, findPrice, formatProductPrice, getBundleValue } from '../products/productPrices';
import { useProductListings } from '../products/useProductListings';
import { GiftButton } from '../purchases/GiftPurchaseDialog';
import { useIsOwned } from '../purchases/ownedProducts';
import type { PurchaseOptions } from '../purchases/ProductPurchaseDialog';
import { PurchaseProductButtons } from '../purchases/PurchaseProductButtons';
import { useProductPurchase } from '../purchases/useProductPurchase';
import { reportBundleBuyClick } from '../usageReports';
import { LimitedTimeCountdown } from './LimitedTimeCountdown';
import { useBundleOffer } from './useBundleOffer';

const bundleCourseHours = 20;

const struckThrough = { textDecoration: 'line-through', opacity: 0.7 } as const;

/** One entry for each kind of content: how much of it, what that means, and what it would cost. */
function getBundleContentLines(bundle: ProductListingData, included: readonly ProductListingData[]) {
  const describe = (
    type: ProductType,
    getLabel: (count: number) => string,
    getNote: (count: number) => string,
  ) => {
    const count = included.filter(({ productType }) => productType === type).length;
    const { totalPrice, currencyCode } = getBundleValue(bundle, included, type);
    return count > 0
      ? [
          {
            label: getLabel(count),
            note: getNote(count),
            value: formatProductPrice(totalPrice, currencyCode),
          },
        ]
      : [];
  };
  const includedCreditsAmount = getIncludedCreditsAmount(bundle);
  return [
    ...describe(
      'COURSE',
      (count) => (count === 1 ? t('{0} Course', { 0: count }) : t('{0} Courses', { 0: count })),
      (count) => t('{0} hours of material', { 0: count * bundleCourseHours }),
    ),
    ...describe(
      'ASSET_PACK',
      (count) => (count === 1 ? t('{0} Asset pack', { 0: count }) : t('{0} Asset packs', { 0: count })),
      () => t('Commercial License'),
    ),
    ...describe(
      'GAME_TEMPLATE',
      (count) => (count === 1 ? t('{0} Game template', { 0: count }) : t('{0} Game templates', { 0: count })),
      () => t('Lifetime access'),
    ),
    ...(includedCreditsAmount > 0
      ? [{ label: t('{includedCreditsAmount} credits', { includedCreditsAmount }), note: '', value: '' }]
      : []),
  ];
}

interface BundleInformationPageProps {
  listing: ProductListingData;
  /** Outside of the store: what is in the bundle can't be opened. */
  noActions?: boolean;
  purchaseOptions?: PurchaseOptions;
}

/** Outside of the store, which remembers how far its own pages were scrolled. */
const PageInDialog = ({ children }: { children: ReactNode }) => (
  <div style={{ flex: 1, minWidth: 0, minHeight: 0, overflowY: 'auto' }}>{children}</div>
);

/** The page of a bundle. Give it the bundle's id as its key. */
export function BundleInformationPage(props: BundleInformationPageProps) {
  const { listing } = props;
  const details = useMemo(
    () => new Catalogue('bundle', 'asset', () => assetApi('GET /bundle/:id', { path: { id: listing.id } })),
    [listing],
  );
  return (
    <LoadedProduct
      details={details}
      missingText={t('Bundle not found - An error occurred, please try again later.')}
    >
      {(bundle) => <LoadedPage {...props} bundle={bundle} />}
    </LoadedProduct>
  );
}

function LoadedPage({
  listing,
  bundle,
  noActions,
  purchaseOptions,
}: BundleInformationPageProps & { bundle: Bundle }) {
  const isOwned = useIsOwned(listing);
  const products = useProductListings();
  const offer = useBundleOffer(listing);
  const included = offer?.included;
  const total = offer?.totalValue;
  const savings = offer?.savings;
  const purchase = useProductPurchase(listing, defaultUsageType, purchaseOptions);
  const Page = noActions ? PageInDialog : ScrollingPage;
  const [previewImageUrl] = bundle.previewImageUrls ?? [];
  const giftButton = products?.some(({ id }) => id === listing.id) && (
    <GiftButton onClick={purchase.buyAsGift} />
  );

  const buy = () => {
    const price = findPrice(listing.prices, defaultUsageType);
    reportBundleBuyClick({
      bundleId: bundle.id,
      bundleName: bundle.name,
      bundleTag: bundle.tag,
      usageType: defaultUsageType,
      priceValue: price?.value,
      priceCurrency: price?.currency,
    });
    purchase.buy();
  };

  return (
    <Page>
      {!isOwned && (
        <Surface
          variant="outlined"
          background="light"
          style={{
            display: 'flex',
            flexWrap: 'wrap',
            alignItems: 'center',
            justifyContent: 'space-between',
            gap: 16,
            padding: 16,
            borderRadius: 8,
          }}
        >
          {listing.visibleUntil ? (
            <LimitedTimeCountdown visibleUntil={listing.visibleUntil} />
          ) : (
            <div>
              <StatusChip size="small" tone="info" label={t('Bundle')} />
              {total && (
                <Text size="sub-title">
                  {t('Get {estimatedTotalPriceFormatted} worth of value for less!', {
                    estimatedTotalPriceFormatted: total,
                  })}
                </Text>
              )}
            </div>
          )}
          <div>
            <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 8 }}>
              <span style={struckThrough}>{total}</span>
              {listing.visibleUntil && savings && (
                <StatusChip size="small" tone="error" label={t('{0} OFF', { 0: savings })} />
              )}
            </div>
            <PurchaseProductButtons
              productListingData={listing}
              selectedUsageType={defaultUsageType}
              onClickBuy={buy}
              additionalButton={giftButton}
            />
          </div>
        </Surface>
      )}
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, margin: '16px 0' }}>
        {previewImageUrl && (
          <ImageWithFallback
            src={previewImageUrl}
            alt=""
            style={{ width: 300, aspectRatio: '16 / 9', objectFit: 'cover', borderRadius: 8 }}
          />
        )}
        <div style={{ flex: 1, minWidth: 240 }}>
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            <Text noMargin size="title">
              {selectLocalizedText(i18n, bundle.nameByLocale) || bundle.name}
            </Text>
            {isOwned && <StatusChip size="small" tone="success" label={t('OWNED')} />}
          </div>
          <MarkdownText
            source={selectLocalizedText(i18n, bundle.longDescriptionByLocale) || bundle.longDescription}
            allowParagraphs
          />
          {isOwned
            ? giftButton
            : included && (
                <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24 }}>
                  {getBundleContentLines(listing, included).map(({ label, note, value }) => (
                    <div key={label}>
                      <Text noMargin size="sub-title">
                        {label}
                      </Text>
                      <Text noMargin color="secondary">
                        {note}
                      </Text>
                      <span style={struckThrough}>{value}</span>
                    </div>
                  ))}
                </div>
              )}
        </div>
      </div>
      <ProductTiles
        title={t("What's included:")}
        // Credits have neither a picture nor a page.
        products={(included ?? []).filter(({ productType }) => productType !== 'CREDITS_PACKAGE')}
        bundle={listing}
        disabled={noActions}
      />
      {purchase.dialog}
    </Page>
  );
}
