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
const nothingToDo = async (): Promise<ResourceTransferResult> => ({ erroredResources: [] });

/** In a browser all resources are URLs, which mostly work wherever the project is stored. */
export const BrowserResourceMover: ResourceMover = {
  async moveAllProjectResources(options) {
    const { oldStorageProvider, newStorageProvider } = options;
    if (newStorageProvider.internalName === cloudStorageProviderName)
      return (await loadCloudTransfers()).moveResourcesToCloudProject(options);
    const isLeavingCloud =
      oldStorageProvider.internalName === cloudStorageProviderName &&
      newStorageProvider.internalName === browserIndexedDBStorageProviderName;
    if (!isLeavingCloud) return nothingToDo();
    return (await import('./keepCloudResourcesInBrowser')).keepCloudResourcesInBrowser(options);
  },
};

export const BrowserResourceFetcher: ResourceFetcher = {
  async fetchAllProjectResources(options) {
    const { internalName } = options.storageProvider;
    if (internalName === cloudStorageProviderName)
      return (await loadCloudTransfers()).fetchCloudProjectResources(options);
    return internalName === urlStorageProviderName ? fetchRelativeUrlResources(options) : nothingToDo();
  },
};
