import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { CloudProject } from '@editor/services/project';
import { getCloudProjectFile } from '@editor/storage/cloud/getCloudProjectFile';
import { storagePreferences } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { usePreference } from '@foundation/preferences/usePreference';

interface KnownProjects {
  recentProjectFiles: readonly FileMetadataAndStorageProviderName[];
  /** Null until they are loaded. */
  cloudProjects: readonly CloudProject[] | null;
}

/** Returns all files that the editor knows, or those of one game: the newest first, and those without a date last. */
export function getProjectFiles(
  { recentProjectFiles, cloudProjects }: KnownProjects,
  gameId?: string,
): FileMetadataAndStorageProviderName[] {
  const inCloud = (cloudProjects ?? []).filter(({ deletedAt }) => !deletedAt).map(getCloudProjectFile);
  const getDate = ({ fileMetadata }: FileMetadataAndStorageProviderName): number =>
    fileMetadata.lastModifiedDate ?? Number.NEGATIVE_INFINITY;
  return [...recentProjectFiles, ...inCloud]
    .filter(({ fileMetadata }) => gameId === undefined || fileMetadata.gameId === gameId)
    .sort((a, b) => (getDate(a) === getDate(b) ? 0 : getDate(b) - getDate(a)));
}

export function useProjectFilesForGame(gameId?: string): FileMetadataAndStorageProviderName[] {
  const recentProjectFiles = usePreference(storagePreferences.recentProjectFiles);
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  return getProjectFiles({ recentProjectFiles, cloudProjects }, gameId);
}
