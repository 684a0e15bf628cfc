/*
 * Answers the editor's requests for assets: public lists and examples, and the packs, templates
 * and bundles that a user owns. Ownership isn't stored as such: isOwned works it out from the
 * purchases, and listOwned filters the shop's products with it. Each product is then turned into
 * the shape that its route returns. Packs take a longer way through findPack, which is
 * asynchronous because their assets can come from the catalogue.
 */
import type {
  assetApi,
  Bundle,
  ContributedExtension,
  Example,
  PrivateGameTemplate,
} from '@editor/services/asset';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import type { PrivatePack } from '../catalogue';
import { packs } from '../catalogue/packs';
import { listProducts } from '../catalogue/products';
import { type Handlers, refuse } from '../handlers';
import { people } from '../people';
import type { State } from '../state';
import { learningHandlers } from './learning';

interface AssetsState {
  examples: Example[];
  extensionShortHeaders: (ContributedExtension & { authorIds: string[] })[];
}

/**
 * Makes new arrays for each state. Addresses keep "{server}" as it is: nothing here fills it in.
 */
export const seedAssets = (): AssetsState => ({
  examples: [
    {
      id: 'a1f7c0de-0000-4000-8000-000000000001',
      slug: 'night-hopper',
      name: 'Night Hopper',
      shortDescription: 'For those who stay up late.',
      description: 'Look at its **events** to see how the clouds move.',
      license: 'MIT',
      tags: ['game', 'platformer'],
      authorIds: [people.ben.id],
      authors: [{ id: people.ben.id, username: people.ben.username }],
      previewImageUrls: ['{server}/files/examples/night-hopper/preview.png'],
      varnothVersion: '',
      codeSizeLevel: 'medium',
      difficultyLevel: 'advanced',
      projectFileUrl: '{server}/files/examples/night-hopper/night-hopper.json',
    },
  ],
  extensionShortHeaders: [
    {
      name: 'Tides',
      fullName: 'Tides',
      shortDescription: 'Lets water rise and fall.',
      previewIconUrl: '',
      authorIds: [people.ada.id],
    },
  ],
});

/** Whoever owns a bundle owns what is in it. Credits are spent, not owned: they can be bought again. */
export const isOwned = ({ purchases, products }: State, userId: string, productId: string): boolean =>
  products.get(productId)?.productType !== 'CREDITS_PACKAGE' &&
  purchases.some((purchase) => {
    // A purchased product that isn't listed any more counts as holding nothing, but its own id
    // still counts as owned.
    const { includedListableProducts = [] } = products.get(purchase.productId) ?? {};
    // A bundle B with a pack P and a template T gives [B, P, T]. This goes one level deep: of a
    // bundle within a bundle, only the inner bundle itself is added.
    const ids = [purchase.productId, ...includedListableProducts.map((included) => included.productId)];
    // The receiver of a purchase is the one who owns it.
    return purchase.receiverId === userId && ids.includes(productId);
  });

/**
 * Starts from the products, not from the purchases, so what was bought alone and again within a
 * bundle isn't listed twice.
 */
const listOwned = (state: State, userId: string, type: ProductType): ProductListingData[] =>
  listProducts(state, type).filter(({ id }) => isOwned(state, userId, id));

/**
 * The fields that packs, templates and bundles share. The tag only loses its capitals: "Night
 * Hopper" becomes "night hopper", with the space.
 */
const describeProduct = ({ id, name, description, thumbnailUrls }: ProductListingData) => ({
  id,
  name,
  tag: name.toLowerCase(),
  longDescription: description,
  previewImageUrls: thumbnailUrls,
});

const makeGameTemplate = (product: ProductListingData): PrivateGameTemplate => ({
  ...describeProduct(product),
  gamePreviewLink: '',
});

/**
 * Texts are given in English only, and a product that includes nothing gets an empty list.
 */
const makeBundle = (product: ProductListingData): Bundle => ({
  ...describeProduct(product),
  nameByLocale: { en: product.name },
  longDescriptionByLocale: { en: product.description },
  includedProducts: product.includedListableProducts ?? [],
});

/** The catalogue takes a second to make: it is only loaded for packs of the store. */
async function findPack(product: ProductListingData): Promise<PrivatePack> {
  const { getCatalogue } = await import('../catalogue');
  // The short list of packs is asked first, so that getCatalogue() is called only for an id that
  // it can know.
  const isInCatalogue = packs.some(({ id }) => id === product.id);
  const found = isInCatalogue && getCatalogue().privatePacks.find(({ record }) => record.id === product.id);
  const { createdAt, updatedAt } = product;
  // All others are packs of sounds.
  const content = { audio: 9 };
  // Both "not in the catalogue" and "not found there" end here. Such a pack has a record made from
  // its product but no headers, so it shows up in "GET /asset-pack" and adds nothing to "GET
  // /asset-short-header".
  return found || { record: { ...describeProduct(product), content, createdAt, updatedAt }, headers: [] };
}

/**
 * Packs are looked up at the same time and keep the order of the products. If one lookup fails,
 * the whole list does.
 */
const listOwnedPacks = (state: State, userId: string): Promise<PrivatePack[]> =>
  Promise.all(listOwned(state, userId, 'ASSET_PACK').map(findPack));

/**
 * The type has to match too: the id of a template is answered with 404 when it is asked for as a
 * bundle.
 */
const findProduct = (state: State, type: ProductType, id: string): ProductListingData =>
  listProducts(state, type).find((product) => product.id === id) ?? refuse(404);

const getListUrl = (name: string): string => `{server}/files/assets-database/lists/${name}.json`;

/**
 * Of the handlers written out here, those under "public" don't look at the user, while the others
 * choose by what the user owns.
 */
export const assetHandlers: Handlers<typeof assetApi> = {
  'GET /asset': {
    public: () => ({
      assetShortHeadersUrl: getListUrl('assets'),
      effectShortHeadersUrl: getListUrl('effects'),
      filtersUrl: getListUrl('filters'),
      assetPacksUrl: getListUrl('packs'),
      assetCdn: { baseUrl: { live: '{server}/files/assets-database' } },
    }),
  },
  'GET /extension': { public: () => ({ databaseUrl: getListUrl('extensions') }) },
  'GET /behavior': { public: () => ({ databaseUrl: getListUrl('behaviors') }) },
  'GET /object': { public: () => ({ databaseUrl: getListUrl('objects') }) },
  'GET /resource': {
    public: () => ({ resourcesUrl: getListUrl('resources'), resourcesV2Url: getListUrl('resourcesV2') }),
  },
  'GET /author': { public: () => ({ authorsUrl: getListUrl('authors') }) },
  'GET /license': { public: () => ({ licensesUrl: getListUrl('licenses') }) },
  'GET /example': { public: () => ({ exampleShortHeadersUrl: '{server}/files/examples/all.json' }) },
  'GET /example-v2/:id': {
    public: ({ path, state }) => state.examples.find(({ id }) => id === path.id) ?? refuse(404),
  },
  'GET /example-short-header': {
    public: ({ query, state }) =>
      state.examples.filter(({ authorIds }) => authorIds.includes(query.authorId ?? '')),
  },
  'GET /extension-short-header': {
    public: ({ query, state }) =>
      state.extensionShortHeaders.filter(({ authorIds }) => authorIds.includes(query.authorId ?? '')),
  },
  ...learningHandlers,
  'GET /asset-pack': async ({ userId, state }) =>
    (await listOwnedPacks(state, userId)).map(({ record }) => record),
  'GET /asset-short-header': async ({ userId, state }) =>
    (await listOwnedPacks(state, userId)).flatMap(({ headers }) => headers),
  'GET /game-template': ({ userId, state }) =>
    listOwned(state, userId, 'GAME_TEMPLATE').map(makeGameTemplate),
  'GET /bundle': ({ userId, state }) => listOwned(state, userId, 'BUNDLE').map(makeBundle),
  'GET /asset-pack/:id': {
    // Any pack can be looked up, owned or not. Only its record is returned: the headers of its
    // assets are left to the route that lists owned packs.
    public: async ({ path, state }) => (await findPack(findProduct(state, 'ASSET_PACK', path.id))).record,
  },
  'GET /game-template/:id': {
    public: ({ path, state }) => makeGameTemplate(findProduct(state, 'GAME_TEMPLATE', path.id)),
  },
  'GET /bundle/:id': { public: ({ path, state }) => makeBundle(findProduct(state, 'BUNDLE', path.id)) },
};
