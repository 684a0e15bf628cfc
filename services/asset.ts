import type {
  AssetShortHeader,
  assetApi,
  Bundle,
  PrivateAssetPack,
  PrivateGameTemplate,
} from '@editor/services/asset';
import type { Handlers } from './handlers';
import type { State } from './state';

interface AssetsState {
  privateAssetPacks: PrivateAssetPack[];
  privateAssetShortHeaders: AssetShortHeader[];
  privateGameTemplates: PrivateGameTemplate[];
  bundles: Bundle[];
}

export const seedAssets = (): AssetsState => ({
  privateAssetPacks: [],
  privateAssetShortHeaders: [],
  privateGameTemplates: [],
  bundles: [],
});

export const isOwned = ({ purchases }: State, userId: string, productId: string | undefined): boolean =>
  purchases.some((purchase) => purchase.receiverId === userId && purchase.productId === productId);

export const assetHandlers: Handlers<typeof assetApi> = {
  'GET /asset-pack': ({ userId, state }) =>
    state.privateAssetPacks.filter(({ id }) => isOwned(state, userId, id)),
  'GET /asset-short-header': ({ userId, state }) =>
    state.privateAssetShortHeaders.filter(({ assetPackId }) => isOwned(state, userId, assetPackId)),
  'GET /game-template': ({ userId, state }) =>
    state.privateGameTemplates.filter(({ id }) => isOwned(state, userId, id)),
  'GET /bundle': ({ userId, state }) => state.bundles.filter(({ id }) => isOwned(state, userId, id)),
};
