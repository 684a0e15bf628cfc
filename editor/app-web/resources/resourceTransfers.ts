import { fetchRelativeUrlResources } from '@editor/storage/fetchRelativeUrlResources';
import type { ResourceFetcher, ResourceMover } from '@editor/storage/ResourceTransfers';
import { urlStorageProviderName } from '@editor/storage/storageProviderNames';

/** In a browser all resources are URLs, which work wherever the project is stored. */
export const BrowserResourceMover: ResourceMover = {
  moveAllProjectResources: async () => ({ erroredResources: [] }),
};

export const BrowserResourceFetcher: ResourceFetcher = {
  fetchAllProjectResources: async (options) =>
    options.storageProvider.internalName === urlStorageProviderName
      ? fetchRelativeUrlResources(options)
      : { erroredResources: [] },
};
