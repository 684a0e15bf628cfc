/** Packages of credits. Their ids begin with the amount, as in "500_credits". */
import type { ProductListingData } from '@editor/services/shop';
import type { CreditsDialogVariantChoice, Limits } from '@editor/services/usage';
import { t } from '@foundation/i18n';
import { defaultUsageType, findPrice } from '../products/productPrices';

/** 0 for an id without an amount. */
export const getCreditsAmountFromPackageId = (id: string): number => Number(/^\d+(?=_)/.exec(id)?.[0] ?? 0);

/** How many credits a bundle brings. */
export const getIncludedCreditsAmount = ({ includedListableProducts = [] }: ProductListingData): number =>
  includedListableProducts
    .filter(({ productType }) => productType === 'CREDITS_PACKAGE')
    .reduce((sum, { productId }) => sum + getCreditsAmountFromPackageId(productId), 0);

/** How much less a credit costs than in the dearest package, by package id. Only packages that save something. */
export function getPackageSavingsPercentages(
  packages: readonly ProductListingData[],
): ReadonlyMap<string, number> {
  const priced = packages.flatMap(({ id, prices }) => {
    const price = findPrice(prices, defaultUsageType) ?? findPrice(prices);
    const amount = getCreditsAmountFromPackageId(id);
    return price?.value && amount ? { id, currency: price.currency, perCredit: price.value / amount } : [];
  });
  const comparable = priced.filter(({ currency }) => currency === priced[0]!.currency);
  const highest = Math.max(...comparable.map(({ perCredit }) => perCredit));
  return new Map(
    comparable
      .map(({ id, perCredit }) => [id, Math.round(100 * (1 - perCredit / highest))] as const)
      .filter(([, percentage]) => percentage > 0),
  );
}

/** The smallest package that is enough, else the largest. */
export function findSuggestedPackage(
  packages: readonly ProductListingData[],
  missingCredits: number,
): ProductListingData | undefined {
  if (missingCredits <= 0) return undefined;
  const bySize = packages.toSorted(
    (a, b) => getCreditsAmountFromPackageId(a.id) - getCreditsAmountFromPackageId(b.id),
  );
  return bySize.find(({ id }) => getCreditsAmountFromPackageId(id) >= missingCredits) ?? bySize.at(-1);
}

export function findBestValue(savings: ReadonlyMap<string, number>): string | undefined {
  const highest = Math.max(...savings.values());
  return [...savings].find(([, percentage]) => percentage === highest)?.[0];
}

export function getCreditsPackageValueDescription(amount: number, isAiFocused: boolean): string | null {
  if (!amount) return null;
  if (isAiFocused) {
    if (amount >= 10_000) return t('Build and iterate on entire games, every day');
    if (amount >= 5000) return t('Advanced features on an ambitious game, with the AI');
    if (amount >= 2000) return t('Build a whole game with the AI');
    return amount >= 1000 ? t('Several features built with the AI') : t('A few features built with the AI');
  }
  if (amount >= 10_000) return t('Make entire games, every day');
  if (amount >= 5000) return t('Advanced features on an ambitious game');
  if (amount >= 2000) return t('A whole game, assets and exports');
  return amount >= 1000 ? t('Several features, or an asset pack') : t('A few AI features, or some assets');
}

const creditsDialogVariants = ['standard', 'ai', 'compact'] as const;
/** "ai" speaks of the AI first, and "compact" leaves out what credits are for. */
export type CreditsDialogVariant = (typeof creditsDialogVariants)[number];

/** Draws one of them, by their weights. `random` is from 0 to less than 1. */
function pickWeightedVariant(
  variants: readonly CreditsDialogVariantChoice[],
  random: number,
): CreditsDialogVariantChoice | undefined {
  const weighted = variants.filter(({ weight }) => weight > 0);
  let rest = random * weighted.reduce((sum, { weight }) => sum + weight, 0);
  for (const variant of weighted) {
    rest -= variant.weight;
    if (rest < 0) return variant;
  }
  return weighted.at(-1) ?? variants[0];
}

/** The service may have several variants tried in a place. */
export function getCreditsDialogVariant(
  placementId: string,
  config: Limits['creditsPackageDialogDisplayConfig'],
  random = Math.random(),
): CreditsDialogVariant {
  const drawn = pickWeightedVariant(config?.placements?.[placementId]?.variants ?? [], random);
  return (
    creditsDialogVariants.find((variant) => variant === drawn?.type) ??
    (placementId === 'ai-requests' ? 'ai' : 'standard')
  );
}
