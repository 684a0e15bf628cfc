/*
 * Chooses how a project's resources are moved or fetched, by looking up storage provider names in
 * two tables. Moves are keyed by source and destination together, fetches by the project's
 * provider alone. The chosen function does all the work, and its result is returned unchanged. A
 * new storage provider needs entries here, or both lookups throw before any resource is touched.
 */
import { fetchRelativeUrlResources } from '@editor/storage/fetchRelativeUrlResources';
import type {
  FetchAllProjectResourcesOptions,
  MoveAllProjectResourcesOptions,
  ResourceFetcher,
  ResourceMover,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import { copyResourcesToLocalProject } from './copyResourcesToLocalProject';
import { downloadResourcesIntoProjectFolder } from './downloadResourcesIntoProjectFolder';

/**
 * The cloud code is imported on demand, so local projects don't load it.
 */
const loadCloudTransfers = () => import('@editor/resources/cloud/cloudTransfers');

async function downloadIntoLocalProject(
  options: MoveAllProjectResourcesOptions,
): Promise<ResourceTransferResult> {
  const { project, oldFileMetadata, newFileMetadata, oldStorageProviderOperations } = options;
  // Access to the old project's resources has to be settled before the downloads start. Providers
  // that need no such step leave the operation out.
  await oldStorageProviderOperations.onEnsureCanAccessResources?.(project, oldFileMetadata);
  // The download function knows a single project location, which during a move has to be the
  // destination.
  return downloadResourcesIntoProjectFolder({ ...options, fileMetadata: newFileMetadata });
}

/** By the names of the source and destination storage providers. */
const movers: Record<string, (options: MoveAllProjectResourcesOptions) => Promise<ResourceTransferResult>> = {
  'LocalFile=>LocalFile': copyResourcesToLocalProject,
  'UrlStorageProvider=>LocalFile': downloadIntoLocalProject,
  'Cloud=>LocalFile': downloadIntoLocalProject,
  'LocalFile=>Cloud': async (options) =>
    (await import('./uploadLocalProjectResourcesToCloud')).uploadLocalProjectResourcesToCloud(options),
  'Cloud=>Cloud': async (options) => (await loadCloudTransfers()).moveResourcesToCloudProject(options),
  'UrlStorageProvider=>Cloud': async (options) =>
    (await loadCloudTransfers()).moveResourcesToCloudProject(options),
};

/** By the name of the project's storage provider. */
const fetchers: Record<
  string,
  (options: FetchAllProjectResourcesOptions) => Promise<ResourceTransferResult>
> = {
  LocalFile: downloadResourcesIntoProjectFolder,
  Cloud: async (options) => (await loadCloudTransfers()).fetchCloudProjectResources(options),
  UrlStorageProvider: fetchRelativeUrlResources,
};

export const LocalResourceMover: ResourceMover = {
  async moveAllProjectResources(options) {
    const { internalName: oldName } = options.oldStorageProvider;
    const { internalName: newName } = options.newStorageProvider;
    // Moving from Cloud to LocalFile looks up "Cloud=>LocalFile", for example. The direction
    // counts, and the table's type doesn't show that a key can be missing, hence the check.
    const move = movers[`${oldName}=>${newName}`];
    if (!move) throw new Error(`Can't find a ResourceMover for ${oldName} to ${newName}.`);
    return move(options);
  },
};

export const LocalResourceFetcher: ResourceFetcher = {
  async fetchAllProjectResources(options) {
    const { internalName } = options.storageProvider;
    // The name can be one without an entry, although the type of the table promises a function for
    // any string.
    const fetch = fetchers[internalName];
    if (!fetch)
      throw new Error(
        `Can't find a ResourceFetcher for ${internalName} - have you registered the storage provider here?`,
      );
    return fetch(options);
  },
};
