import type { Project } from '@core/library';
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
import { untilAborted } from '@foundation/async/untilAborted';
import { isPrivateAsset } from '../assets/assetKinds';
import type { Stores } from '../stores';
import { type AssetPlace, addAssetToProject, disownChangedAssetFiles } from './addAssetToProject';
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
  /** Ends the downloads. What has changed the project by then stays. */
  signal?: AbortSignal;
}

type DownloadServices = Pick<AssetInstallServices, 'stores' | 'session' | 'signal'>;

const mostAtOnce = 6;

/** In the order of the headers. Rejects when one of them can't be loaded. */
export async function fetchAssets(
  { stores, session, signal }: DownloadServices,
  headers: readonly AssetShortHeader[],
): Promise<Asset[]> {
  const assets: Asset[] = [];
  const download = runInPool([...headers.entries()], mostAtOnce, async ([index, header]) => {
    signal?.throwIfAborted();
    if (!isPrivateAsset(header)) assets[index] = await stores.assets.fetchPublicAsset(header);
    else if (session) assets[index] = await stores.privateAssets.fetchAsset(session, header);
    else throw new Error('Unable to install the asset because no profile was found.');
  });
  await untilAborted(download, signal);
  return assets;
}

/**
 * Loads assets that are objects, and installs the extensions that they need. Returns null when the user decided
 * otherwise, or has closed the project meanwhile.
 */
export async function prepareAssets(
  services: AssetInstallServices,
  project: Project,
  headers: readonly AssetShortHeader[],
): Promise<Asset[] | null> {
  const assets = await fetchAssets(services, headers);
  const requiredExtensions = getRequiredExtensions(assets.flatMap(readObjectAssets));
  const extensionShortHeadersByName =
    requiredExtensions.length > 0
      ? await untilAborted(services.extensionStore.getRegistry(), services.signal)
      : {};
  if (!project.isAlive) return null;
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
    signal: services.signal,
  });
  if (!isReady || !project.isAlive) return null;
  await disownChangedAssetFiles(project, assets);
  services.signal?.throwIfAborted();
  return project.isAlive ? assets : null;
}

/** Loads an asset that is an effect. Returns null, and leaves the project's files alone, once it isn't wanted any more. */
export async function prepareEffectAsset(
  services: DownloadServices,
  project: Project,
  header: AssetShortHeader,
  isWanted: () => boolean,
): Promise<Asset | null> {
  const assets = await fetchAssets(services, [header]);
  if (!isWanted()) return null;
  await disownChangedAssetFiles(project, assets);
  services.signal?.throwIfAborted();
  return isWanted() ? assets[0]! : null;
}

export interface AssetsInstallation extends AssetPlace {
  assetShortHeaders: readonly AssetShortHeader[];
  requestedObjectName?: string;
}

/**
 * Adds assets to a scene. Returns null when nothing was added by the user's decision. Rejects before it has changed the
 * project, or after all that could be added was.
 */
export async function installAssets(
  services: AssetInstallServices,
  { assetShortHeaders, requestedObjectName, ...assetPlace }: AssetsInstallation,
): Promise<AddedObjects | null> {
  const { project, objectsContainer } = assetPlace.place;
  const assets = await prepareAssets(services, project, assetShortHeaders);
  if (!assets || !objectsContainer.isAlive) return null;
  const added: AddedObjects = { nodes: [], objects: [] };
  const failedNames: string[] = [];
  try {
    for (const asset of assets) {
      const { nodes, objects } = addAssetToProject(assetPlace, asset, requestedObjectName);
      if (objects.length === 0) failedNames.push(asset.name);
      added.nodes.push(...nodes);
      added.objects.push(...objects);
    }
  } finally {
    // A failure changes nothing here: until then, the resources are URLs, of which some soon expire.
    await services.onFetchNewlyAddedResources();
  }
  if (failedNames.length > 0)
    throw new Error(`These assets have no object that can be added: ${failedNames.join(', ')}.`);
  return added;
}
