import { randomUUID } from 'node:crypto';
import type { ProductListingData, Purchase, shopApi } from '@editor/services/shop';
import { type Handlers, refuse } from './handlers';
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

export const shopHandlers: Handlers<typeof shopApi> = {
  'GET /asset-pack': { public: ({ state }) => listProducts(state, 'ASSET_PACK') },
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
    if (purchase.claimedAt) refuse(400, 'purchase/already-claimed');
    if (purchase.isCancelled) refuse(400, 'purchase/cancelled');
    if (!purchase.claimableToken) refuse(403, 'purchase/cannot-claim');
    if (purchase.claimableToken !== body.claimableToken) refuse(403, 'purchase/invalid-token');
    if (
      state.purchases.some((other) => other.receiverId === userId && other.productId === purchase.productId)
    )
      refuse(409, 'purchase/already-owned');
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
    const { total = 0, currency = 'USD' } = purchase.paymentDetails ?? {};
    return makeInvoice(['Invoice', purchase.productName, `${((total ?? 0) / 100).toFixed(2)} ${currency}`]);
  },
};

/** Queries say "asset-pack" where records say "ASSET_PACK". */
const toProductType = (name: string): string => name.toUpperCase().replaceAll('-', '_');
