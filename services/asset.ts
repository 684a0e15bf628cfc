import type {
  AssetShortHeader,
  assetApi,
  Bundle,
  ExampleShortHeader,
  ExtensionShortHeader,
  PrivateAssetPack,
  PrivateGameTemplate,
} from '@editor/services/asset';
import type { Handlers } from './handlers';
import { people } from './people';
import type { State } from './state';

interface AssetsState {
  privateAssetPacks: PrivateAssetPack[];
  privateAssetShortHeaders: AssetShortHeader[];
  privateGameTemplates: PrivateGameTemplate[];
  bundles: Bundle[];
  exampleShortHeaders: (ExampleShortHeader & { authorIds: string[] })[];
  extensionShortHeaders: (ExtensionShortHeader & { authorIds: string[] })[];
}

export const seedAssets = (): AssetsState => ({
  privateAssetPacks: [],
  privateAssetShortHeaders: [],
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

export const assetHandlers: Handlers<typeof assetApi> = {
  'GET /example-short-header': {
    public: ({ query, state }) =>
      state.exampleShortHeaders.filter(({ authorIds }) => authorIds.includes(query.authorId ?? '')),
  },
  'GET /extension-short-header': {
    public: ({ query, state }) =>
      state.extensionShortHeaders.filter(({ authorIds }) => authorIds.includes(query.authorId ?? '')),
  },
  'GET /asset-pack': ({ userId, state }) =>
    state.privateAssetPacks.filter(({ id }) => isOwned(state, userId, id)),
  'GET /asset-short-header': ({ userId, state }) =>
    state.privateAssetShortHeaders.filter(({ assetPackId }) => isOwned(state, userId, assetPackId)),
  'GET /game-template': ({ userId, state }) =>
    state.privateGameTemplates.filter(({ id }) => isOwned(state, userId, id)),
  'GET /bundle': ({ userId, state }) => state.bundles.filter(({ id }) => isOwned(state, userId, id)),
};
