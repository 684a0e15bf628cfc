import type { ProductListingData, Purchase, shopApi } from '@editor/services/shop';
import { type Handlers, refuse } from './handlers';

interface ShopState {
  products: Map<string, ProductListingData>;
  /** Until a gift is claimed, nobody has received it. */
  purchases: (Purchase & { receiverId: string | null })[];
}

export const seedShop = (): ShopState => ({ products: new Map(), purchases: [] });

export const shopHandlers: Handlers<typeof shopApi> = {
  'GET /product/:id': { public: ({ path, state }) => state.products.get(path.id) ?? refuse(404) },
  'GET /purchase': ({ query, userId, state }) =>
    state.purchases
      .filter(({ receiverId }) => receiverId === userId)
      .filter(({ productType }) => !query.productType || productType === toProductType(query.productType))
      .filter(({ paymentDetails }) => !query.invoiceable || !!paymentDetails),
};

/** Queries say "asset-pack" where records say "ASSET_PACK". */
const toProductType = (name: string): string => name.toUpperCase().replaceAll('-', '_');
