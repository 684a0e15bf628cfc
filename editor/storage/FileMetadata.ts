/** Where an open project is stored within its storage. */
export interface FileMetadata {
  /** A path, a URL or an id: the storage's key of the project. */
  fileIdentifier: string;
  /** Milliseconds since the epoch. */
  lastModifiedDate?: number;
  name?: string;
  gameId?: string;
  version?: string;
  ownerId?: string;
}

export interface FileMetadataAndStorageProviderName {
  fileMetadata: FileMetadata;
  storageProviderName: string;
}
