import type { Project } from '@core/library';
import { whileUsingProject } from '@editor/project/projectUses';
import type { FileMetadata, StorageProvider } from '@editor/storage/StorageProvider';
import type { Frame } from '../state/Frame';

/** The latest of each project. The frame runs one after the other. */
const running = new WeakMap<Project, Promise<void>>();

/** Resolves once no files are on their way to where the project is. Until then, its resources have URLs. */
export const waitForResourceFiles = async (project: Project): Promise<void> => running.get(project);

/** Brings the resource files that the storage provider can't use where they are. */
export async function fetchProjectResources(
  { getServices }: Frame,
  project: Project,
  { storageProvider, fileMetadata }: { storageProvider: StorageProvider; fileMetadata: FileMetadata },
): Promise<void> {
  const { variant, authenticatedUser, ensureResourcesAreFetched } = getServices();
  const fetching = ensureResourcesAreFetched({
    project,
    fileMetadata,
    authenticatedUser,
    storageProvider,
    storageProviderOperations: variant.getStorageProviderOperations(storageProvider),
  });
  running.set(project, fetching);
  // Some wait for other files first, and the project may be closed meanwhile.
  await whileUsingProject(project, fetching);
}
