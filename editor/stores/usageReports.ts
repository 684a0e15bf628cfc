/** Usage analytics events about what users open and buy. */
import { usageAnalytics } from '@foundation/services/usageAnalytics';

/** In cents, or in credits with the currency "CREDITS". */
interface Price {
  priceValue?: number;
  priceCurrency?: string;
}

/** One that must be paid for. */
export const reportCourseOpened = (details: Price & { courseId: string; courseName: string }): void =>
  usageAnalytics.reportUsage('course-opened', { ...details, source: 'learn' });

export const recordCoursePurchaseClick = (
  details: Price & { courseId: string; courseName: string; usageType: string },
): void => usageAnalytics.reportUsage('course-buy-clicked', details);

export const recordBundleOpenedUsage = (
  details: Price & { bundleName: string; bundleId: string; source: 'learn' | 'web-link' },
): void => usageAnalytics.reportUsage('bundle-opened', details);

export const reportBundleBuyClick = (
  details: Price & { bundleId: string; bundleName: string; bundleTag: string; usageType: string },
): void => usageAnalytics.reportUsage('bundle-buy-clicked', details);

export const reportGameTemplateBuyClick = (
  details: Price & {
    gameTemplateId: string;
    gameTemplateName: string;
    gameTemplateTag: string;
    usageType: string;
  },
): void => usageAnalytics.reportUsage('game-template-buy-clicked', details);

export const reportAssetPackBuyClick = (
  details: Price & {
    assetPackId: string;
    assetPackName: string;
    assetPackTag: string;
    assetPackKind: 'private';
    usageType: string;
  },
): void => usageAnalytics.reportUsage('asset-pack-buy-clicked', details);

export const reportAssetOpened = (details: { id: string; name: string; assetPackTag: string | null }): void =>
  usageAnalytics.reportUsage('asset-opened', details);

/** A list of assets: free ones, or those of a pack that the user has bought. */
export const reportAssetPackOpened = (details: {
  assetPackName: string;
  assetPackTag: string | null;
  assetPackId: string | null;
  assetPackKind: 'public' | 'private';
}): void => usageAnalytics.reportUsage('asset-pack-opened', { ...details, source: 'store-home' });

/** The page on which it is sold. */
export const reportProductOpened = (
  details: Price & { productId: string; productName: string; productType: string },
): void => usageAnalytics.reportUsage('product-opened', { ...details, source: 'store' });
