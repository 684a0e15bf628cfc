import type { Project } from '@core/library';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import type { Frame } from '../state/Frame';

/** Brings the resource files that the current storage provider can't use where they are. */
export async function fetchProjectResources(
  { getServices }: Frame,
  project: Project,
  fileMetadata: FileMetadata,
): Promise<void> {
  const { variant, authenticatedUser, ensureResourcesAreFetched } = getServices();
  await ensureResourcesAreFetched({
    project,
    fileMetadata,
    authenticatedUser,
    storageProvider: variant.getStorageProvider(),
    storageProviderOperations: variant.getStorageProviderOperations(),
  });
}
