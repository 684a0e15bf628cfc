import { getServiceUrl } from '@foundation/services/serviceUrls';
import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { file, list, nothing, record, text } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

export type ProductType =
  'ASSET_PACK' | 'GAME_TEMPLATE' | 'BUNDLE' | 'COURSE' | 'COURSE_CHAPTER' | 'CREDITS_PACKAGE';
/** As queries name them. */
export type ProductTypeInQuery = 'asset-pack' | 'game-template' | 'bundle' | 'course';

export interface Purchase {
  id: string;
  productId: string;
  productType: ProductType;
  productName: string;
  /** What was bought of the product: the id of its license. */
  usageType: string;
  /** As `claimedAt`, in the ISO format. */
  createdAt: string;
  isGift: boolean;
  claimedAt: string | null;
  claimableToken?: string;
  /** In cents. */
  paymentDetails?: { total: number | null; currency?: string };
}

/** What the store says about a product. */
export interface ProductListingData {
  id: string;
  productType: ProductType;
  listing: string;
  name: string;
  nameByLocale?: LocalizedText;
  description: string;
  descriptionByLocale?: LocalizedText;
  categories: string[];
  sellerId: string;
  isSellerVarnoth: boolean;
  thumbnailUrls: string[];
  /** The value is in cents. */
  prices: { name: string; value: number; currency: string; usageType: string }[];
  creditPrices?: { amount: number; usageType: string }[];
  includedListableProductIds?: string[];
  includedListableProducts?: { productId: string; productType: ProductType; usageType: string }[];
  includedRedemptionCodes?: object[];
  showcasedGameId?: string;
  /** Some users may have it without paying. */
  redeemConditions?: object[];
  visibleUntil?: string;
  createdAt: string;
  updatedAt: string;
}

/** What a buyer may do with a product. Its id is the usage type of the prices for which it is sold. */
export interface ProductLicense {
  id: string;
  nameByLocale: LocalizedText;
  descriptionByLocale: LocalizedText;
}

const listings = {
  isPublic: true,
  answer: list<ProductListingData>(
    'id',
    'name',
    'productType',
    'categories[]',
    'thumbnailUrls[]',
    '?creditPrices{}[]',
    '?includedListableProductIds[]',
    '?includedListableProducts{}[]',
    { prices: list<ProductListingData['prices'][number]>('value#', 'currency', 'usageType') },
  ),
} as const;

export const shopApi = makeServiceClient('shop', {
  'GET /asset-pack': listings,
  'GET /game-template': listings,
  'GET /bundle': listings,
  'GET /course': listings,
  'GET /credits-package': listings,
  'GET /product-license': {
    isPublic: true,
    query: shape<{ productType: 'asset-pack' | 'game-template' }>(),
    answer: list<ProductLicense>('id', 'nameByLocale~'),
  },
  /** Takes the user's credits. Refused with status 409 for who owns the product. */
  'POST /product/:id/action/buy-with-credits': {
    query: shape<{ password?: string }>(),
    body: shape<{ usageType: 'product-purchase'; priceUsageType: string }>(),
    answer: nothing,
  },
  /** A token that opens the files of what the user bought, for a while. */
  'POST /asset-pack/action/authorize': { body: shape<object>(), answer: text },
  'POST /game-template/action/authorize': { body: shape<object>(), answer: text },
  'GET /product/:id': { isPublic: true, answer: record<ProductListingData>('id', 'productType', 'name') },
  'GET /purchase': {
    query: shape<{ role: 'receiver'; productType?: ProductTypeInQuery; invoiceable?: true }>(),
    answer: list<Purchase>('id', 'productId', 'createdAt'),
  },
  /** Makes a purchase the user's own that was made without an account, or as a gift. */
  'POST /purchase/:id/action/claim': {
    body: shape<{ claimableToken: string }>(),
    // Whatever else is missing: the purchase has been claimed.
    answer: record<Pick<Purchase, 'id'> & Partial<Purchase>>('id'),
  },
  'POST /purchase/:id/action/generate-invoice': {
    body: shape<object>(),
    accept: 'application/pdf',
    answer: file,
  },
});

/** Somebody with an account, or somebody who gets an e-mail with a link to what they bought. */
export type Buyer = { userId: string; email: string } | { userUuid: string };

interface CheckoutOptions {
  language: string;
  isGift?: boolean;
  /** Needed where the store isn't open to everybody. */
  password?: string;
  /** Leads to the payment at once, also without an account. */
  isFast?: boolean;
}

/** The page on which a product is paid for. It is opened in the user's browser. */
export function getCheckoutUrl(
  product: Pick<ProductListingData, 'id'>,
  priceName: string,
  { language, isGift, password, isFast, ...buyer }: Buyer & CheckoutOptions,
): string {
  const query = new URLSearchParams({
    productId: product.id,
    priceName,
    ...('userId' in buyer ? { userId: buyer.userId, customerEmail: buyer.email } : buyer),
    ...(password && { password }),
    ...(!isFast && { language }),
    ...(isGift && { isGift: 'true' }),
  });
  const page = isFast ? 'redirect-to-stripe-checkout' : 'redirect-to-checkout';
  return `${getServiceUrl('shop')}/purchase/action/${page}?${query}`;
}
