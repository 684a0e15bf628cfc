/*
 * Compares the internal name of a storage provider with the known names, then hands the options
 * on, unchanged, to the function that moves or fetches the project's resources. The code for the
 * cloud and for keeping resources in the browser is imported by the first call that needs it. A
 * provider without a branch here gives an empty list of errors, so its callers see a success.
 */
import { fetchRelativeUrlResources } from '@editor/storage/fetchRelativeUrlResources';
import type {
  ResourceFetcher,
  ResourceMover,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
  urlStorageProviderName,
} from '@editor/storage/storageProviderNames';

const loadCloudTransfers = () => import('@editor/resources/cloud/cloudTransfers');
const loadKeeping = () => import('./keepResourcesInBrowser');
const nothingToDo = async (): Promise<ResourceTransferResult> => ({ erroredResources: [] });

/** In a browser all resources are URLs: some only work for as long as something else is there. */
export const BrowserResourceMover: ResourceMover = {
  async moveAllProjectResources(options) {
    const { project, oldFileMetadata, oldStorageProviderOperations, newStorageProvider } = options;
    if (newStorageProvider.internalName === cloudStorageProviderName)
      return (await loadCloudTransfers()).moveResourcesToCloudProject(options);
    if (newStorageProvider.internalName !== browserIndexedDBStorageProviderName) return nothingToDo();
    // Awaited before any resource is read. A provider without this hook skips the step.
    await oldStorageProviderOperations.onEnsureCanAccessResources?.(project, oldFileMetadata);
    return (await loadKeeping()).keepResourcesInBrowser(options);
  },
};

export const BrowserResourceFetcher: ResourceFetcher = {
  async fetchAllProjectResources(options) {
    const { internalName } = options.storageProvider;
    if (internalName === cloudStorageProviderName)
      return (await loadCloudTransfers()).fetchCloudProjectResources(options);
    if (internalName === urlStorageProviderName) return fetchRelativeUrlResources(options);
    if (internalName !== browserIndexedDBStorageProviderName) return nothingToDo();
    // Failures are only logged here: with two failed resources the caller still gets an empty
    // list, while the mover above returns both.
    const { erroredResources } = await (await loadKeeping()).keepResourcesInBrowser(options);
    // They stay where they are, and the next save tries again.
    for (const { resourceName, error } of erroredResources) console.warn(`${resourceName}:`, error);
    return { erroredResources: [] };
  },
};
