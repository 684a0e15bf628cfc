import type { CloudProject } from '@editor/services/project';
import type { FileMetadata, FileMetadataAndStorageProviderName } from '../StorageProvider';
import { cloudStorageProviderName } from '../storageProviderNames';

/** With what a listed project is opened: `openFromFileMetadataWithStorageProvider` takes it. */
export const getCloudProjectFile = ({
  id,
  name,
  gameId,
  committedAt,
}: CloudProject): FileMetadataAndStorageProviderName => ({
  storageProviderName: cloudStorageProviderName,
  fileMetadata: {
    fileIdentifier: id,
    name,
    ...(gameId && { gameId }),
    ...(committedAt && { lastModifiedDate: Date.parse(committedAt) }),
  },
});

/** Null for a project that is stored elsewhere. */
export const getCloudProjectIdFromFileMetadata = (
  storageProviderName: string,
  fileMetadata: FileMetadata | null,
): string | null =>
  storageProviderName === cloudStorageProviderName &&
  fileMetadata &&
  !fileMetadata.fileIdentifier.startsWith('http')
    ? fileMetadata.fileIdentifier
    : null;
