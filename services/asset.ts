/*
 * Answers requests for assets, extensions, templates and bundles out of the state and the
 * catalogue of packs. The public handlers return either the URL of a static list or headers
 * filtered by author. The others take the user's id and let through only what `isOwned` finds
 * among the purchases, which the state holds beside the assets. Packs are the exception in where
 * they come from: `listOwnedPacks` fetches them from the catalogue, and two handlers share its
 * result, one for the records and one for the headers.
 */
import type {
  assetApi,
  Bundle,
  ContributedExtension,
  ExampleShortHeader,
  PrivateGameTemplate,
} from '@editor/services/asset';
import type { PrivatePack } from './catalogue';
import type { Handlers } from './handlers';
import { learningHandlers } from './learning';
import { people } from './people';
import type { State } from './state';

interface AssetsState {
  privateGameTemplates: PrivateGameTemplate[];
  bundles: Bundle[];
  /**
   * The added `authorIds` are what the handlers filter by; they stay in the items that are
   * returned.
   */
  exampleShortHeaders: (ExampleShortHeader & { authorIds: string[] })[];
  extensionShortHeaders: (ContributedExtension & { authorIds: string[] })[];
}

/**
 * A function and not a constant, so that each state gets arrays of its own and a change in one
 * doesn't show in another.
 */
export const seedAssets = (): AssetsState => ({
  privateGameTemplates: [],
  bundles: [],
  exampleShortHeaders: [],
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

export const isOwned = ({ purchases }: State, userId: string, productId: string | undefined): boolean =>
  purchases.some((purchase) => purchase.receiverId === userId && purchase.productId === productId);

/** The catalogue takes a second to make: not for those who own no pack. */
async function listOwnedPacks(state: State, userId: string): Promise<PrivatePack[]> {
  const ownsPacks = state.purchases.some(
    ({ receiverId, productType }) => receiverId === userId && productType === 'ASSET_PACK',
  );
  if (!ownsPacks) return [];
  // Imported here and not at the top, where only the type is, so that the module loads at the
  // first request of an owner.
  const { privatePacks } = (await import('./catalogue')).getCatalogue();
  // Filters the packs and not the purchases: a pack bought twice is listed once, and a purchase
  // whose product isn't in the catalogue adds nothing.
  return privatePacks.filter(({ record }) => isOwned(state, userId, record.id));
}

/**
 * There is no dollar sign before `{server}`, so it stays in the URL as text; only `name` is filled
 * in.
 */
const getListUrl = (name: string): string => `{server}/files/assets-database/lists/${name}.json`;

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
  'GET /author': { public: () => ({ authorsUrl: getListUrl('authors') }) },
  'GET /license': { public: () => ({ licensesUrl: getListUrl('licenses') }) },
  'GET /example-short-header': {
    public: ({ query, state }) =>
      state.exampleShortHeaders.filter(({ authorIds }) => authorIds.includes(query.authorId ?? '')),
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
    state.privateGameTemplates.filter(({ id }) => isOwned(state, userId, id)),
  'GET /bundle': ({ userId, state }) => state.bundles.filter(({ id }) => isOwned(state, userId, id)),
};
