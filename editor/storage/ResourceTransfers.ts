import type { Project, Resource } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { FileMetadata, StorageProvider, StorageProviderOperations } from './StorageProvider';

export interface ResourceTransferResult {
  /** These keep the file that they had. */
  erroredResources: { resourceName: string; error: Error }[];
}

/** An agent, or another window, may have removed the resource meanwhile: nobody misses its file then. */
export const reportFailure = (
  resource: Resource,
  error = new Error('Unknown error during download.'),
): ResourceTransferResult['erroredResources'] =>
  resource.isAlive ? [{ resourceName: resource.getName(), error }] : [];

interface TransferOptions {
  project: Project;
  authenticatedUser: AuthenticatedUser;
  onProgress(done: number, total: number): void;
}

export interface MoveAllProjectResourcesOptions extends TransferOptions {
  oldFileMetadata: FileMetadata;
  oldStorageProvider: StorageProvider;
  oldStorageProviderOperations: StorageProviderOperations;
  newFileMetadata: FileMetadata;
  newStorageProvider: StorageProvider;
  newStorageProviderOperations: StorageProviderOperations;
}

/** Moves a project's resource files along when it is saved to another location. */
export interface ResourceMover {
  moveAllProjectResources(options: MoveAllProjectResourcesOptions): Promise<ResourceTransferResult>;
}

export interface FetchAllProjectResourcesOptions extends TransferOptions {
  /** The user doesn't want to wait for the files that aren't there yet. */
  signal?: AbortSignal;
  fileMetadata: FileMetadata;
  storageProvider: StorageProvider;
  storageProviderOperations: StorageProviderOperations;
}

/** Fetches the resource files that a storage provider can't use where they are. */
export interface ResourceFetcher {
  fetchAllProjectResources(options: FetchAllProjectResourcesOptions): Promise<ResourceTransferResult>;
}
