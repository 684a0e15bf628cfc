import { makeUser } from '@editor/account/testing/makeUser';
import type { UserData } from '@editor/account/userData';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { expect, it, vi } from 'vitest';
import {
  findBestValue,
  findSuggestedPackage,
  getCreditsDialogVariant,
  getPackageSavingsPercentages,
} from '../credits/creditsPackages';
import { findMissingCredits } from '../credits/findMissingCredits';
import { getProductPurchaseUsageType, isProductReceived } from '../purchases/ownedProducts';
import { formatProductPrice, getBundleValue, getSavingsPercentage } from './productPrices';

const makeListing = (id: string, productType: ProductType, value: number, currency = 'USD') =>
  ({ id, productType, prices: [{ name: 'x', value, currency, usageType: 'default' }] }) as ProductListingData;

it('writes amounts without empty cents', () => {
  const written = [499, 1205, 1250, 100_000, 0].map((value) => formatProductPrice(value, 'USD'));
  expect(written.map((text) => text.replace('\u00A0', ' '))).toEqual([
    '$ 4.99',
    '$ 12.05',
    '$ 12.50',
    '$ 1,000',
    '$ 0',
  ]);
  expect(formatProductPrice(1050, 'EUR')).toBe('€\u00A010.50');
});

it('says what a bundle saves', () => {
  const bundle = {
    ...makeListing('bundle', 'BUNDLE', 1800),
    includedListableProducts: [
      { productId: 'pack', productType: 'ASSET_PACK', usageType: 'default' },
      { productId: 'course', productType: 'COURSE', usageType: 'default' },
      { productId: 'withdrawn', productType: 'COURSE', usageType: 'default' },
    ],
  } as ProductListingData;
  const included = [makeListing('pack', 'ASSET_PACK', 2000), makeListing('course', 'COURSE', 1000)];
  const value = getBundleValue(bundle, included);
  expect(value).toEqual({ totalPrice: 3000, bundlePrice: 1800, currencyCode: 'USD' });
  expect(getBundleValue(bundle, included, 'COURSE').totalPrice).toBe(1000);
  expect(getSavingsPercentage(value)).toBe('40%');
  expect(getSavingsPercentage(getBundleValue(bundle, []))).toBe(null);
});

it('counts credits that were bought elsewhere, also after a double click', async () => {
  const withCredits = (amount: number) =>
    ({ limits: { credits: { userBalance: { amount } } } }) as Pick<UserData, 'limits'>;
  const user = makeUser(withCredits(300));
  const refresh = vi.spyOn(user, 'refresh').mockImplementation(async () => {
    user.store.update(withCredits(800));
  });
  expect(await findMissingCredits(user, 300)).toBe(0);
  expect(refresh).not.toHaveBeenCalled();
  const clicks = [findMissingCredits(user, 500), findMissingCredits(user, 500)];
  expect(await Promise.all(clicks)).toEqual([0, 0]);
  expect(refresh).toHaveBeenCalledOnce();
  expect(await findMissingCredits(user, 1000)).toBe(200);
});

it('recommends packages of credits', () => {
  const packages = [
    makeListing('500_credits', 'CREDITS_PACKAGE', 500),
    makeListing('1000_credits', 'CREDITS_PACKAGE', 900),
    makeListing('2500_credits', 'CREDITS_PACKAGE', 2000),
    makeListing('9000_credits', 'CREDITS_PACKAGE', 1, 'EUR'),
  ];
  const savings = getPackageSavingsPercentages(packages);
  expect([...savings]).toEqual([
    ['1000_credits', 10],
    ['2500_credits', 20],
  ]);
  expect(findBestValue(savings)).toBe('2500_credits');
  expect(findBestValue(new Map())).toBeUndefined();
  expect([0, 700, 10_000].map((missing) => findSuggestedPackage(packages, missing)?.id)).toEqual([
    undefined,
    '1000_credits',
    '9000_credits',
  ]);
});

it('shows the offer of credits that the service has chosen for a place', () => {
  const choose = (random: number, ...variants: [type: string, weight: number][]) =>
    getCreditsDialogVariant(
      'ai-requests',
      { placements: { 'ai-requests': { variants: variants.map(([type, weight]) => ({ type, weight })) } } },
      random,
    );
  expect(getCreditsDialogVariant('asset-store', undefined)).toBe('standard');
  expect(choose(0)).toBe('ai');
  expect(choose(0.74, ['compact', 3], ['standard', 1])).toBe('compact');
  expect(choose(0.75, ['compact', 3], ['standard', 1])).toBe('standard');
  expect(choose(0.5, ['compact', 0], ['standard', 0])).toBe('compact');
  expect(choose(0.5, ['of a later version', 1])).toBe('ai');
});

it('knows the license of what came with a bundle', () => {
  const user = {
    receivedAssetPacks: [{ id: 'pack' }, { id: 'given' }],
    receivedBundles: [{ id: 'bundle', includedProducts: [{ productId: 'pack', usageType: 'commercial' }] }],
    bundlePurchases: [{ productId: 'bundle', usageType: 'default' }],
  } as unknown as UserData;
  expect(getProductPurchaseUsageType(user, 'pack')).toBe('commercial');
  expect(getProductPurchaseUsageType(user, 'bundle')).toBe('default');
  // Not bought, and yet the user's: nobody may ask for money.
  expect([isProductReceived(user, 'given'), getProductPurchaseUsageType(user, 'given')]).toEqual([
    true,
    null,
  ]);
  expect(isProductReceived(user, 'other')).toBe(false);
});
