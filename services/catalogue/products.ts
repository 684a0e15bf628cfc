/** What the shop sells: everything that follows from a price list. */
import type { ProductLicense, ProductListingData, ProductType } from '@editor/services/shop';
import { people } from '../people';
import type { State } from '../state';

/**
 * The short form in which a product is written down; the full listings are derived from it. The
 * slug becomes the thumbnail, each license in the prices becomes one price in euros, and those
 * with credits also become a credit price.
 */
interface Priced {
  /**
   * Bundles refer to it, and so does the list of packs: a pack that must be bought has the same id
   * there as here.
   */
  id: string;
  /**
   * Also decides what is derived: a bundle gets no credit prices at all, while another product
   * without credits, such as "premium-course", gets an empty list of them. Only for a game
   * template is the slug also the source of its files.
   */
  productType: ProductType;
  name: string;
  description: string;
  /**
   * Left out, it becomes an empty list.
   */
  categories?: string[];
  /** By the ids of their licenses: in cents, and where it can also be bought with credits, in these. */
  prices: Record<string, { cents: number; credits?: number }>;
  /** The starter template whose picture shows it. */
  slug?: string;
  /** What a bundle has, with the license for it. */
  includes?: Record<string, string>;
}

/**
 * Meteor Watch, for example, gets the prices 499 and 1200 cents and the credit prices 500 and
 * 1200, for "default" and "commercial". A price of 0 cents, as for "first-game", is still listed,
 * but credits of 0 would be left out. The packages of credits at the end are made from pairs of
 * amount and cents: 1000 and 900 give "1000_credits" for 9 euros, the form of id that a bundle
 * uses to include one.
 */
const priceList: Priced[] = [
  {
    id: '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01',
    productType: 'ASSET_PACK',
    name: 'Meteor Watch',
    description: 'Ships, meteors and all that explodes between them.',
    categories: ['full-game-pack', 'character', 'props'],
    prices: { default: { cents: 499, credits: 500 }, commercial: { cents: 1200, credits: 1200 } },
    slug: 'meteor-watch',
  },
  {
    id: 'sea-pack',
    productType: 'ASSET_PACK',
    name: 'Sea pack',
    description: 'What boats, waves and fish sound like.',
    categories: ['sounds'],
    slug: 'cloud-hopper',
    prices: { default: { cents: 1999, credits: 4000 } },
  },
  {
    id: '0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02',
    productType: 'GAME_TEMPLATE',
    name: 'Airfield Drift',
    description: 'A race around the hangars, with everything set up: cars, laps and the clock.',
    prices: { default: { cents: 999, credits: 1000 }, commercial: { cents: 2999, credits: 3000 } },
    slug: 'airfield-drift',
  },
  {
    id: '7c2f9e14-3d5b-4a68-b1c0-9e8d7f6a5b03',
    productType: 'BUNDLE',
    name: 'First flight',
    description: 'All that a first game in the air needs.',
    categories: ['starter'],
    prices: { default: { cents: 1999 } },
    slug: 'cloud-hopper',
    includes: {
      '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01': 'commercial',
      '0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02': 'default',
      'game-design': 'default',
      '500_credits': 'default',
    },
  },
  {
    id: 'first-game',
    productType: 'COURSE',
    name: 'Your first game',
    description: 'From nothing to a game that you can share.',
    slug: 'cloud-hopper',
    prices: { default: { cents: 0 } },
  },
  {
    id: 'game-design',
    productType: 'COURSE',
    name: 'Game design',
    description: 'What makes a game fun.',
    slug: 'rooftop-robots',
    prices: { default: { cents: 1999, credits: 30 } },
  },
  {
    id: 'premium-course',
    productType: 'COURSE',
    name: 'The whole craft',
    description: 'A game from its idea to its release.',
    prices: { default: { cents: 9900 } },
  },
  ...Object.entries({ 500: 500, 1000: 900, 2500: 2000 }).map(
    ([amount, cents]): Priced => ({
      id: `${amount}_credits`,
      productType: 'CREDITS_PACKAGE',
      name: `${amount} credits`,
      description: '',
      prices: { default: { cents } },
    }),
  ),
];

/**
 * Lets a bundle tell the type of what it includes: "500_credits" gives "CREDITS_PACKAGE". Whatever
 * a bundle includes must therefore be in the price list itself, or its type would be undefined.
 * The listings are made while the module loads, so this map has to stand before them.
 */
const productTypes = new Map(priceList.map(({ id, productType }) => [id, productType]));

/** The starter template whose files a game template has. */
export const findSlugOfGameTemplate = (productId: string): string | undefined =>
  priceList.find(({ id, productType }) => id === productId && productType === 'GAME_TEMPLATE')?.slug;

/** URLs begin with "{server}", as in the catalogue. */
export const products: readonly ProductListingData[] = priceList.map(
  ({ prices, slug, includes, categories = [], ...product }) => ({
    ...product,
    listing: product.productType,
    categories,
    sellerId: people.cleo.id,
    isSellerVarnoth: false,
    thumbnailUrls: slug ? [`{server}/files/public-assets/${slug}/preview.png`] : [],
    prices: Object.entries(prices).map(([usageType, { cents }]) => ({
      name: usageType,
      value: cents,
      currency: 'EUR',
      usageType,
    })),
    ...(product.productType !== 'BUNDLE' && {
      creditPrices: Object.entries(prices).flatMap(([usageType, { credits }]) =>
        credits ? { amount: credits, usageType } : [],
      ),
    }),
    ...(includes && {
      includedListableProducts: Object.entries(includes).map(([productId, usageType]) => ({
        productId,
        productType: productTypes.get(productId)!,
        usageType,
      })),
    }),
    createdAt: '2024-05-01T10:00:00Z',
    updatedAt: '2024-05-01T10:00:00Z',
  }),
);

/** For packs as for game templates. */
export const productLicenses: readonly ProductLicense[] = [
  {
    id: 'default',
    nameByLocale: { en: 'Personal' },
    descriptionByLocale: { en: 'For games that you give away, and for learning.' },
  },
  {
    id: 'commercial',
    nameByLocale: { en: 'Commercial' },
    descriptionByLocale: { en: 'For games that you sell, too.' },
  },
];

/**
 * Reads the products of the state and not the constant above, so it shows what the state has at
 * that moment. The array is new, but the products in it are those of the state. Without a match it
 * is empty.
 */
export const listProducts = ({ products }: State, type: ProductType): ProductListingData[] =>
  [...products.values()].filter(({ productType }) => productType === type);
