/*
 * Sells products for money or credits and keeps what was bought as purchases in the shared state.
 * The payment page and the purchase with credits both end in `addPurchase`, which makes the buyer
 * the receiver as well. The seeded purchases have no receiver until somebody claims them with
 * their token. From then on `receiverId` decides whose list shows a purchase, while `buyerId`
 * decides who can get its invoice.
 */
import { randomUUID } from 'node:crypto';
import type { ProductListingData, Purchase, shopApi } from '@editor/services/shop';
import { isOwned } from './asset';
import { type Handlers, refuse } from './handlers';
import type { HostedRequest } from './hosts';
import { makeInvoice } from './invoice';
import { people } from './people';
import { products } from './products';
import type { State } from './state';

interface StoredPurchase extends Purchase {
  /** Null for somebody without an account. */
  buyerId: string | null;
  /** Until a gift is claimed, nobody has received it. */
  receiverId: string | null;
  isCancelled?: boolean;
}

interface ShopState {
  products: Map<string, ProductListingData>;
  purchases: StoredPurchase[];
  /** Who may load the files of private assets with a token. Tests remove them, as time does. */
  assetTokens: Map<string, string>;
}

const seaPack = products.find(({ id }) => id === 'sea-pack')!;

const purchaseOf = ({ id, productType, name }: ProductListingData) => ({
  productId: id,
  productType,
  productName: name,
  usageType: 'default',
  createdAt: '2024-06-01T10:00:00Z',
  paymentDetails: { total: 1999, currency: 'EUR' },
});

/**
 * Each state gets its own map, but the product objects in it are shared with `products`: changing
 * one in place would change it for every state.
 */
export const seedShop = (): ShopState => ({
  products: new Map(products.map((product) => [product.id, product])),
  assetTokens: new Map(),
  purchases: [
    // Bought without an account.
    {
      ...purchaseOf(seaPack),
      id: 'purchase-1',
      isGift: false,
      claimedAt: null,
      claimableToken: 'token-1',
      buyerId: null,
      receiverId: null,
    },
    {
      ...purchaseOf(seaPack),
      id: 'purchase-2',
      isGift: true,
      claimedAt: null,
      claimableToken: 'token-2',
      buyerId: people.ada.id,
      receiverId: null,
    },
  ],
});

const listProducts = ({ products }: State, type: ProductListingData['productType']): ProductListingData[] =>
  [...products.values()].filter(({ productType }) => productType === type);

function addPurchase(state: State, product: ProductListingData, userId: string): void {
  // The fields after the spread replace the fixed date of `purchaseOf`. There is no
  // `claimableToken`, so claiming such a purchase is refused with `purchase/cannot-claim`.
  state.purchases.push({
    ...purchaseOf(product),
    id: randomUUID(),
    createdAt: new Date().toISOString(),
    isGift: false,
    claimedAt: null,
    buyerId: userId,
    receiverId: userId,
  });
}

/** The payment page. Whoever presses its button has paid. */
export async function showCheckout({ request, url, state, sendHtml }: HostedRequest): Promise<void> {
  const product = state.products.get(url.searchParams.get('productId') ?? '');
  const userId = url.searchParams.get('userId') ?? '';
  if (!product || !state.accounts.has(userId))
    return sendHtml(404, 'There is no such product, or no such user.');
  // The form has no action, so its button posts to this same URL, and the product and user in the
  // query come along again.
  if (request.method !== 'POST')
    return sendHtml(200, `<h1>${product.name}</h1><form method="post"><button>Pay</button></form>`);
  // Sending the form again for a product that is already owned adds no second purchase, but still
  // shows the thanks.
  if (!isOwned(state, userId, product.id)) addPurchase(state, product, userId);
  sendHtml(200, 'Thank you. You can go back to the editor.');
}

export const shopHandlers: Handlers<typeof shopApi> = {
  'GET /asset-pack': { public: ({ state }) => listProducts(state, 'ASSET_PACK') },
  'GET /course': { public: ({ state }) => listProducts(state, 'COURSE') },
  'POST /product/:id/action/buy-with-credits'({ path, body, userId, state }) {
    const product = state.products.get(path.id) ?? refuse(404);
    const price =
      product.creditPrices?.find(({ usageType }) => usageType === body.priceUsageType) ?? refuse(400);
    if (isOwned(state, userId, product.id)) refuse(409, 'product-buy-with-credits/already-purchased');
    // Somebody without an entry has no credits. Nothing from here to the purchase awaits, so no
    // other request can spend the same balance in between.
    const balance = state.credits.get(userId) ?? 0;
    // A balance that equals the price is enough: 30 credits buy the course for 30 and leave 0.
    if (balance < price.amount) refuse(403, 'product-buy-with-credits/not-enough-credits');
    state.credits.set(userId, balance - price.amount);
    addPurchase(state, product, userId);
  },
  'POST /asset-pack/action/authorize'({ userId, state }) {
    const token = randomUUID();
    state.assetTokens.set(token, userId);
    return token;
  },
  'GET /product/:id': { public: ({ path, state }) => state.products.get(path.id) ?? refuse(404) },
  // Invoices are for those who paid.
  'GET /purchase': ({ query, userId, state }) =>
    state.purchases
      .filter(({ receiverId, buyerId }) => (query.invoiceable ? buyerId : receiverId) === userId)
      .filter(({ productType }) => !query.productType || productType === toProductType(query.productType))
      .filter(({ paymentDetails }) => !query.invoiceable || !!paymentDetails),
  'POST /purchase/:id/action/claim'({ path, body, userId, state }) {
    const purchase = state.purchases.find(({ id }) => id === path.id) ?? refuse(404);
    // This comes before the check for a missing token, because a claim removes the token: a second
    // claim should hear that it was claimed, not that it can't be.
    if (purchase.claimedAt) refuse(400, 'purchase/already-claimed');
    if (purchase.isCancelled) refuse(400, 'purchase/cancelled');
    if (!purchase.claimableToken) refuse(403, 'purchase/cannot-claim');
    if (purchase.claimableToken !== body.claimableToken) refuse(403, 'purchase/invalid-token');
    // One person can't receive the same product twice. Unclaimed purchases don't count here, since
    // their receiver is null.
    if (
      state.purchases.some((other) => other.receiverId === userId && other.productId === purchase.productId)
    )
      refuse(409, 'purchase/already-owned');
    // Changes the stored purchase in place, so lists and later claims see it. Claiming
    // `purchase-1`, which has no buyer, makes the claimant its buyer too, with a right to the
    // invoice; `purchase-2` keeps Ada as its buyer.
    return Object.assign(purchase, {
      receiverId: userId,
      buyerId: purchase.buyerId ?? userId,
      claimedAt: new Date().toISOString(),
      claimableToken: undefined,
    });
  },
  'POST /purchase/:id/action/generate-invoice'({ path, userId, state }) {
    const purchase = state.purchases.find(({ id }) => id === path.id) ?? refuse(404);
    // Whoever received a gift isn't its buyer and gets no invoice. An unclaimed purchase without a
    // buyer has null here, which matches nobody.
    if (purchase.buyerId !== userId) refuse(403);
    // These defaults only replace undefined, so a total of null still needs the `?? 0` below.
    const { total = 0, currency = 'USD' } = purchase.paymentDetails ?? {};
    // Totals are in cents: 1999 becomes "19.99 EUR". Without payment details the line says "0.00
    // USD".
    return makeInvoice(['Invoice', purchase.productName, `${((total ?? 0) / 100).toFixed(2)} ${currency}`]);
  },
};

/** Queries say "asset-pack" where records say "ASSET_PACK". */
const toProductType = (name: string): string => name.toUpperCase().replaceAll('-', '_');
