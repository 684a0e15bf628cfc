import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { RouterContext } from '@editor/workbench/RouterContext';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import Skeleton from '@mui/material/Skeleton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { getColumnsFromWindowSize } from '@ui/cards/cardColumns';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { StatusChip } from '@ui/chips/StatusChip';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useContext } from 'react';
import { getIncludedCreditsAmount } from '../credits/creditsPackages';
import { defaultUsageType, getProductPriceText } from '../products/productPrices';
import { addUnlistedProducts } from '../products/shopProducts';
import { useAreSalesHidden } from '../products/useAreSalesHidden';
import { isProductReceived } from '../purchases/ownedProducts';
import { stores } from '../stores';
import { LimitedTimeCountdown } from './LimitedTimeCountdown';
import { useBundleOffer } from './useBundleOffer';

/** What was there, at its former price. */
const FormerPrice = ({ children }: { children: ReactNode }) => (
  <span style={{ textDecoration: 'line-through', opacity: 0.7 }}>{children}</span>
);

/** The bundle of a category that the user owns, or else the one that is for sale. Without any, the first of the store. */
function useBundleOfCategory(category: string): ProductListingData | undefined {
  const listings = useCatalogue(stores.bundles);
  const receivedBundles = useAuthenticatedUser((user) => user.receivedBundles);
  if (!listings || !receivedBundles) return undefined;
  const received = { receivedBundles, receivedAssetPacks: null, receivedGameTemplates: null };
  const ofCategory = addUnlistedProducts(listings, received).filter(({ categories }) =>
    categories.includes(category),
  );
  const isOwned = ({ id }: ProductListingData) => receivedBundles.some((bundle) => bundle.id === id);
  return ofCategory.find(isOwned) ?? ofCategory[0] ?? listings[0];
}

/** Presents a bundle outside of the store, with the courses that are in it. Nothing where no bundle is sold. */
export function BundlePreviewBanner({ category }: { category: string }) {
  const bundle = useBundleOfCategory(category);
  const { bundles } = stores;
  const hasNoBundle = useStoreValue(bundles.store, ({ content, error }) => content?.length === 0 || !!error);
  const areSalesHidden = useAreSalesHidden();
  const owned = useAuthenticatedUser((user) => !!bundle && isProductReceived(user, bundle.id));
  const offer = useBundleOffer(bundle);
  const { navigateToRoute } = useContext(RouterContext);
  const windowSize = useWindowSize();
  if (areSalesHidden || hasNoBundle || !bundles.isAvailable()) return null;
  const isNarrow = windowSize.isMobile && !windowSize.isLandscape;
  const courses = (offer?.included ?? [])
    .filter(({ productType }) => productType === 'COURSE')
    .slice(0, isNarrow ? 0 : getColumnsFromWindowSize(windowSize) - 1);

  return (
    <Surface
      id={`bundle-banner-${category}`}
      variant="outlined"
      background="medium"
      style={{ display: 'flex', flexWrap: 'wrap', gap: 24, marginBottom: 20, padding: 16, borderRadius: 8 }}
    >
      <div style={{ display: 'flex', flexDirection: 'column', flex: '2 1 260px', gap: 12, minHeight: 180 }}>
        {bundle ? (
          <>
            <div>
              <Text noMargin size="block-title">
                {selectLocalizedText(i18n, bundle.nameByLocale) || bundle.name}
              </Text>
              <Text noMargin>
                {selectLocalizedText(i18n, bundle.descriptionByLocale) || bundle.description}
              </Text>
            </div>
            <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 12 }}>
              {owned ? (
                <StatusChip size="small" tone="success" label={t('Owned')} />
              ) : (
                <>
                  {offer && <FormerPrice>{offer.totalValue}</FormerPrice>}
                  {offer?.savings && !bundle.visibleUntil && (
                    <StatusChip size="small" tone="error" label={t('{0} OFF', { 0: offer.savings })} />
                  )}
                  <Text noMargin size="block-title">
                    {getProductPriceText(bundle, defaultUsageType)}
                  </Text>
                </>
              )}
            </div>
            {!owned && bundle.visibleUntil && (
              <LimitedTimeCountdown isBrief visibleUntil={bundle.visibleUntil} />
            )}
            <div>
              <RaisedButton
                primary
                label={owned ? t('Browse bundle') : t('Discover this bundle')}
                onClick={() => navigateToRoute('store', { bundle: bundle.id })}
              />
            </div>
          </>
        ) : (
          <Skeleton variant="rounded" height={180} />
        )}
      </div>
      {courses.map((course) => (
        <CourseListingInfo key={course.id} courseListingData={course} isAlreadyReceived={owned} />
      ))}
      {bundle && <BundleContentsSummary bundleListingData={bundle} />}
    </Surface>
  );
}

interface CourseListingInfoProps {
  courseListingData: ProductListingData;
  isAlreadyReceived: boolean;
}

const CourseListingInfo = ({ courseListingData: course, isAlreadyReceived }: CourseListingInfoProps) => (
  <div style={{ flex: '1 1 140px', maxWidth: 240 }}>
    <div style={{ overflow: 'hidden', borderRadius: 8 }}>
      <CardPicture src={course.thumbnailUrls[0] ?? ''} />
    </div>
    <Text>{selectLocalizedText(i18n, course.nameByLocale) || course.name}</Text>
    {!isAlreadyReceived && <FormerPrice>{getProductPriceText(course, defaultUsageType)}</FormerPrice>}
  </div>
);

/** How much there is of each kind. */
function BundleContentsSummary({ bundleListingData }: { bundleListingData: ProductListingData }) {
  const included = bundleListingData.includedListableProducts ?? [];
  const count = (type: ProductType) => included.filter(({ productType }) => productType === type).length;
  const numberOfAssetPacks = count('ASSET_PACK');
  const numberOfGameTemplates = count('GAME_TEMPLATE');
  const numberOfCourses = count('COURSE');
  const totalCredits = getIncludedCreditsAmount(bundleListingData);
  const lines = [
    numberOfAssetPacks > 0 &&
      (numberOfAssetPacks === 1
        ? t('{numberOfAssetPacks} Asset Pack', { numberOfAssetPacks })
        : t('{numberOfAssetPacks} Asset Packs', { numberOfAssetPacks })),
    numberOfGameTemplates > 0 &&
      (numberOfGameTemplates === 1
        ? t('{numberOfGameTemplates} Game Template', { numberOfGameTemplates })
        : t('{numberOfGameTemplates} Game Templates', { numberOfGameTemplates })),
    numberOfCourses > 0 &&
      (numberOfCourses === 1
        ? t('{numberOfCourses} Course', { numberOfCourses })
        : t('{numberOfCourses} Courses', { numberOfCourses })),
    totalCredits > 0 && t('{totalCredits} Credits', { totalCredits }),
  ].filter((line) => line !== false);
  return (
    <div style={{ flex: '1 1 180px', paddingLeft: 16, borderLeft: '2px solid var(--theme-premium-teal)' }}>
      <Text noMargin size="block-title">
        {t('This bundle includes:')}
      </Text>
      {lines.map((line) => (
        <Text key={line}>{line}</Text>
      ))}
    </div>
  );
}
