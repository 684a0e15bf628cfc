/** What the shop sells: everything that follows from a price list. */
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { people } from './people';

interface Priced {
  id: string;
  productType: ProductType;
  name: string;
  description: string;
  categories?: string[];
  /** In cents. */
  price: number;
  /** Where it can also be bought with credits. */
  credits?: number;
  /** The starter template whose picture shows it. */
  slug?: string;
}

const priceList: Priced[] = [
  {
    id: '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01',
    productType: 'ASSET_PACK',
    name: 'Meteor Watch',
    description: 'Ships, meteors and all that explodes between them.',
    categories: ['game-assets'],
    price: 499,
    credits: 500,
    slug: 'meteor-watch',
  },
  {
    id: 'sea-pack',
    productType: 'ASSET_PACK',
    name: 'Sea pack',
    description: 'Boats, waves and fish.',
    price: 1999,
  },
  {
    id: 'first-game',
    productType: 'COURSE',
    name: 'Your first game',
    description: 'From nothing to a game that you can share.',
    price: 0,
  },
  {
    id: 'game-design',
    productType: 'COURSE',
    name: 'Game design',
    description: 'What makes a game fun.',
    price: 1999,
    credits: 30,
  },
];

/** URLs begin with "{server}", as in the catalogue. */
export const products: readonly ProductListingData[] = priceList.map(
  ({ price, credits, slug, categories = [], ...product }) => ({
    ...product,
    listing: product.productType,
    categories,
    sellerId: people.cleo.id,
    isSellerVarnoth: false,
    thumbnailUrls: slug ? [`{server}/files/public-assets/${slug}/preview.png`] : [],
    prices: [{ name: 'default', value: price, currency: 'EUR', usageType: 'default' }],
    ...(credits && { creditPrices: [{ amount: credits, usageType: 'default' }] }),
    createdAt: '2024-05-01T10:00:00Z',
    updatedAt: '2024-05-01T10:00:00Z',
  }),
);
