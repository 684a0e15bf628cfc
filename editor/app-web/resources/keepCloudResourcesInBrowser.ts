/*
 * Picks the resources whose files are project resource URLs, downloads them and points each one at
 * a "blob:" URL of its content. A failed download doesn't stop the others: it is reported by
 * resource name, and that resource keeps its old URL.
 */
import { getAllResources } from '@editor/resources/getAllResources';
import { updateResourceJsonMetadata } from '@editor/resources/resourceMetadata';
import type {
  MoveAllProjectResourcesOptions,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import {
  extractFilenameFromProjectResourceUrl,
  isProjectResourcesUrl,
} from '@foundation/files/projectResourcesUrls';
import { extname } from 'pathe';

/**
 * Downloads the files of a project that leaves the cloud, as "blob:" URLs, whose content is saved with the project: it
 * must not lose them when its original is deleted.
 */
export async function keepCloudResourcesInBrowser({
  project,
  oldFileMetadata,
  oldStorageProviderOperations,
  onProgress,
}: Pick<
  MoveAllProjectResourcesOptions,
  'project' | 'oldFileMetadata' | 'oldStorageProviderOperations' | 'onProgress'
>): Promise<ResourceTransferResult> {
  // Has to finish before the downloads, which may depend on the access it ensures. A provider
  // without this method skips it.
  await oldStorageProviderOperations.onEnsureCanAccessResources?.(project, oldFileMetadata);
  const urlContainers = getAllResources(project.getResourcesManager()).flatMap((resource) => {
    const url = resource.getFile();
    return isProjectResourcesUrl(url) ? { resource, url } : [];
  });
  const results = await downloadUrlsToBlobs({ urlContainers, onProgress });
  return {
    erroredResources: results.flatMap(({ item: { resource, url }, blob, error }) => {
      if (!blob)
        return {
          resourceName: resource.getName(),
          error: error ?? new Error('Unknown error during download.'),
        };
      resource.setFile(URL.createObjectURL(blob));
      // A "blob:" URL has no file name, so the extension is kept as metadata. It comes from the
      // old URL: ship.png gives ".png".
      updateResourceJsonMetadata(resource, {
        extension: extname(extractFilenameFromProjectResourceUrl(url)),
      });
      return [];
    }),
  };
}
