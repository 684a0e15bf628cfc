import type { ExtensionSource } from '@editor/extensions/install/ExtensionStoreContext';
import type { InstallCallbacks, InstallOptions } from '@editor/extensions/install/installExtensions';
import {
  checkRequiredExtensionsForUpdate,
  getRequiredExtensions,
} from '@editor/extensions/install/requiredExtensions';
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import type { Asset, AssetShortHeader } from '@editor/services/asset';
import type { Session } from '@editor/services/makeServiceClient';
import { runInPool } from '@foundation/async/runInPool';
import { isPrivateAsset } from '../assets/assetKinds';
import type { Stores } from '../StoresContext';
import { type AssetPlace, addAssetToProject } from './addAssetToProject';
import { readObjectAssets } from './objectAssets';

/** What an installation needs of the editor. */
export interface AssetInstallServices extends InstallCallbacks {
  stores: Pick<Stores, 'assets' | 'privateAssets'>;
  extensionStore: ExtensionSource;
  /** Who is signed in: assets that must be bought are only for their owners. */
  session: Session | null;
  /** Asks about updates. Resolves to false when nothing may be installed. */
  installExtension(options: InstallOptions): Promise<boolean>;
  /** Moves the files of new resources to the project's storage. */
  onFetchNewlyAddedResources(): Promise<void>;
}

const mostAtOnce = 6;

/** In the order of the headers. Rejects when one of them can't be loaded. */
export async function fetchAssets(
  { stores, session }: Pick<AssetInstallServices, 'stores' | 'session'>,
  headers: readonly AssetShortHeader[],
): Promise<Asset[]> {
  const assets: Asset[] = [];
  await runInPool([...headers.entries()], mostAtOnce, async ([index, header]) => {
    if (!isPrivateAsset(header)) assets[index] = await stores.assets.fetchPublicAsset(header);
    else if (session) assets[index] = await stores.privateAssets.fetchAsset(session, header);
    else throw new Error('Unable to install the asset because no profile was found.');
  });
  return assets;
}

export interface AssetsInstallation extends AssetPlace {
  assetShortHeaders: readonly AssetShortHeader[];
  requestedObjectName?: string;
}

/**
 * Installs assets that are objects, with the extensions that they need. Returns null when the user decided otherwise, or
 * has closed the project meanwhile. Rejects before it has changed the project, or after all that could be added was.
 */
export async function installAssets(
  services: AssetInstallServices,
  { assetShortHeaders, requestedObjectName, ...assetPlace }: AssetsInstallation,
): Promise<AddedObjects | null> {
  const { project, objectsContainer } = assetPlace.place;
  const isOpen = () => project.isAlive && objectsContainer.isAlive;
  const assets = await fetchAssets(services, assetShortHeaders);
  const requiredExtensions = getRequiredExtensions(assets.flatMap(readObjectAssets));
  const extensionShortHeadersByName =
    requiredExtensions.length > 0 ? await services.extensionStore.getRegistry() : {};
  if (!isOpen()) return null;
  const isReady = await services.installExtension({
    project,
    requiredExtensionInstallation: checkRequiredExtensionsForUpdate({
      requiredExtensions,
      project,
      extensionShortHeadersByName,
    }),
    importedSerializedExtensions: [],
    updateMode: 'all',
    reason: 'asset',
    onWillInstallExtension: services.onWillInstallExtension,
    onExtensionInstalled: services.onExtensionInstalled,
  });
  if (!isReady || !isOpen()) return null;

  const added: AddedObjects = { nodes: [], objects: [] };
  try {
    for (const asset of assets) {
      const { nodes, objects } = addAssetToProject(assetPlace, asset, requestedObjectName);
      if (objects.length === 0) throw new Error(`The asset "${asset.name}" has no object that can be added.`);
      added.nodes.push(...nodes);
      added.objects.push(...objects);
    }
  } finally {
    // Also after a failure: until then, the resources are URLs, of which some soon expire.
    await services.onFetchNewlyAddedResources();
  }
  return added;
}
