/*
 * Sells products for money on a payment page and for credits through the API, and keeps the
 * purchases in shared state. Both ways end in addPurchase, which either hands the product to its
 * buyer at once or leaves a token with which somebody can claim it later. Credits that come with a
 * product are added when it is received, not when it is paid. New purchases are appended, so the
 * latest one is last.
 */
import { randomUUID } from 'node:crypto';
import type { ProductListingData, Purchase, shopApi } from '@editor/services/shop';
import { listProducts, productLicenses, products } from '../catalogue/products';
import { type Handlers, refuse } from '../handlers';
import type { HostedRequest } from '../hosts/hosts';
import { people } from '../people';
import type { State } from '../state';
import { isOwned } from './asset';
import { makeInvoice } from './invoice';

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
  /** Who may load the files of bought assets and game templates with a token. Tests remove them, as time does. */
  assetTokens: Map<string, string>;
}

/**
 * The seeds need this product: without it in the catalogue, seedShop would throw.
 */
const seaPack = products.find(({ id }) => id === 'sea-pack')!;

/**
 * Copies what a purchase records about its product. The usage type must be among the product's
 * money prices, even when credits pay for it, because the price is read before addPurchase removes
 * the payment details.
 */
const purchaseOf = ({ id, productType, name, prices }: ProductListingData, usageType = 'default') => {
  const price = prices.find((each) => each.usageType === usageType)!;
  return {
    productId: id,
    productType,
    productName: name,
    usageType,
    createdAt: '2024-06-01T10:00:00Z',
    paymentDetails: { total: price.value, currency: price.currency },
  };
};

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

/**
 * The amount is read from the front of the id: "500_credits" gives 500, as parsing stops at the
 * underscore. The id of a credits package must therefore begin with its number.
 */
const getCredits = ({ id, productType }: Pick<ProductListingData, 'id' | 'productType'>): number =>
  productType === 'CREDITS_PACKAGE' ? parseInt(id, 10) : 0;

/** What a purchase adds to the balance of whoever receives it: a bundle may have packages of credits, too. */
function receiveCredits({ credits }: State, userId: string, product: ProductListingData): void {
  // Included products name their id productId, so it is renamed to let getCredits read them like
  // the product itself. A bundle with "500_credits" adds 0 for itself and 500 for the package.
  const included = (product.includedListableProducts ?? []).map(({ productId, ...rest }) => ({
    id: productId,
    ...rest,
  }));
  const amount = [product, ...included].reduce((sum, each) => sum + getCredits(each), 0);
  credits.set(userId, (credits.get(userId) ?? 0) + amount);
}

interface NewPurchase {
  id: string;
  product: ProductListingData;
  usageType: string;
  /** Null for somebody without an account. */
  buyerId: string | null;
  isGift?: boolean;
  isPaidWithCredits?: boolean;
}

function addPurchase(state: State, purchase: NewPurchase): void {
  const { id, product, usageType, buyerId, isGift = false, isPaidWithCredits } = purchase;
  // A gift has no receiver even when its buyer is known, and a purchase without an account has
  // none either. Both get a claimable token instead, and their credits wait for the claim.
  const receiverId = isGift ? null : buyerId;
  state.purchases.push({
    ...purchaseOf(product, usageType),
    id,
    createdAt: new Date().toISOString(),
    isGift,
    claimedAt: null,
    buyerId,
    receiverId,
    ...(isPaidWithCredits && { paymentDetails: undefined }),
    ...(!receiverId && { claimableToken: randomUUID() }),
  });
  if (receiverId) receiveCredits(state, receiverId, product);
}

/** The payment page. Whoever presses its button has paid, once: going back and pressing it again changes nothing. */
export async function showCheckout({
  request,
  url,
  state,
  readBody,
  sendHtml,
}: HostedRequest): Promise<void> {
  const query = Object.fromEntries(url.searchParams);
  const product = state.products.get(query['productId'] ?? '');
  const price = product?.prices.find(({ name }) => name === query['priceName']);
  const buyerId = query['userId'] ?? null;
  // A buyer with a userId must have an account; one without needs a userUuid instead.
  if (!product || !price || !(buyerId === null ? query['userUuid'] : state.accounts.has(buyerId)))
    return sendHtml(404, 'There is no such product, or no such user.');
  // Opening the page sends no form, so the payment id is null and the button is shown further
  // down.
  const form = new URLSearchParams(request.method === 'POST' ? String(await readBody()) : '');
  const paymentId = form.get('payment');
  // The payment id becomes the id of the purchase, which is how a second press of the same button
  // is recognised.
  const isPaid = state.purchases.some(({ id }) => id === paymentId);
  const isGift = query['isGift'] === 'true';
  // Has to let a finished payment through: after the first press the buyer may own the product,
  // and a repeated press should still be thanked. Gifts and buyers without an account are not
  // tested for ownership.
  if (!isPaid && buyerId && !isGift && isOwned(state, buyerId, product.id))
    return sendHtml(200, `You already own ${product.name}: there is nothing to pay.`);
  // Prices are in hundredths, so 999 is shown as 9.99. Each load of the page makes a new payment
  // id and so stands for a new purchase.
  if (!paymentId)
    return sendHtml(
      200,
      `<h1>${product.name}</h1>
       <p>${(price.value / 100).toFixed(2)} ${price.currency}${isGift ? ', as a gift' : ''}</p>
       <form method="post">
         <button name="payment" value="${randomUUID()}">Pay</button>
       </form>`,
    );
  if (!isPaid) addPurchase(state, { id: paymentId, product, usageType: price.usageType, buyerId, isGift });
  sendHtml(200, 'Thank you. You can go back to the editor.');
}

/**
 * Maps the token to its user, not the other way round, so a user can hold several tokens at once.
 */
function addAssetToken({ assetTokens }: State, userId: string): string {
  const token = randomUUID();
  assetTokens.set(token, userId);
  return token;
}

export const shopHandlers: Handlers<typeof shopApi> = {
  'GET /asset-pack': { public: ({ state }) => listProducts(state, 'ASSET_PACK') },
  'GET /game-template': { public: ({ state }) => listProducts(state, 'GAME_TEMPLATE') },
  'GET /bundle': { public: ({ state }) => listProducts(state, 'BUNDLE') },
  'GET /course': { public: ({ state }) => listProducts(state, 'COURSE') },
  'GET /credits-package': { public: ({ state }) => listProducts(state, 'CREDITS_PACKAGE') },
  'GET /product-license': { public: () => [...productLicenses] },
  'POST /product/:id/action/buy-with-credits'({ path, body, userId, state }) {
    // All the refusals come before the balance is touched, so a refused purchase costs nothing.
    // Ownership is tested before the balance: an owner with too few credits hears that the product
    // is already theirs.
    const product = state.products.get(path.id) ?? refuse(404);
    const price =
      product.creditPrices?.find(({ usageType }) => usageType === body.priceUsageType) ?? refuse(400);
    if (isOwned(state, userId, product.id)) refuse(409, 'product-buy-with-credits/already-purchased');
    const balance = state.credits.get(userId) ?? 0;
    // A balance equal to the price is enough, and leaves 0.
    if (balance < price.amount) refuse(403, 'product-buy-with-credits/not-enough-credits');
    state.credits.set(userId, balance - price.amount);
    const { usageType } = price;
    // Marking the purchase as paid with credits drops its payment details, which keeps it out of
    // the list of invoiceable purchases.
    addPurchase(state, { id: randomUUID(), product, usageType, buyerId: userId, isPaidWithCredits: true });
  },
  'POST /asset-pack/action/authorize': ({ userId, state }) => addAssetToken(state, userId),
  'POST /game-template/action/authorize': ({ userId, state }) => addAssetToken(state, userId),
  'GET /product/:id': { public: ({ path, state }) => state.products.get(path.id) ?? refuse(404) },
  // Invoices are for those who paid.
  'GET /purchase': ({ query, userId, state }) =>
    state.purchases
      .filter(({ receiverId, buyerId }) => (query.invoiceable ? buyerId : receiverId) === userId)
      .filter(({ productType }) => !query.productType || productType === toProductType(query.productType))
      .filter(({ paymentDetails }) => !query.invoiceable || !!paymentDetails),
  'POST /purchase/:id/action/claim'({ path, body, userId, state }) {
    const purchase = state.purchases.find(({ id }) => id === path.id) ?? refuse(404);
    // Has to come before the token tests: claiming removes the token, so a claimed purchase would
    // otherwise be answered with "cannot-claim".
    if (purchase.claimedAt) refuse(400, 'purchase/already-claimed');
    if (purchase.isCancelled) refuse(400, 'purchase/cancelled');
    if (!purchase.claimableToken) refuse(403, 'purchase/cannot-claim');
    if (purchase.claimableToken !== body.claimableToken) refuse(403, 'purchase/invalid-token');
    // Tested for the user who claims, not for the buyer.
    if (isOwned(state, userId, purchase.productId)) refuse(409, 'purchase/already-owned');
    const product = state.products.get(purchase.productId);
    // A product that is no longer in the map can still be claimed, but brings no credits.
    if (product) receiveCredits(state, userId, product);
    // Changes the stored record itself and answers it. Whoever claims a purchase made without an
    // account, such as purchase-1, becomes its buyer as well; the buyer of a gift stays who paid.
    return Object.assign(purchase, {
      receiverId: userId,
      buyerId: purchase.buyerId ?? userId,
      claimedAt: new Date().toISOString(),
      claimableToken: undefined,
    });
  },
  'POST /purchase/:id/action/generate-invoice'({ path, userId, state }) {
    const purchase = state.purchases.find(({ id }) => id === path.id) ?? refuse(404);
    if (purchase.buyerId !== userId) refuse(403);
    // Without payment details the invoice says "0.00 USD". The default covers an undefined total,
    // and the later fallback a null one.
    const { total = 0, currency = 'USD' } = purchase.paymentDetails ?? {};
    return makeInvoice(['Invoice', purchase.productName, `${((total ?? 0) / 100).toFixed(2)} ${currency}`]);
  },
};

/** Queries say "asset-pack" where records say "ASSET_PACK". */
const toProductType = (name: string): string => name.toUpperCase().replaceAll('-', '_');
