import type { FileMetadata } from '@editor/storage/FileMetadata';

/** Stands for the file of a project that has none yet. */
export const getUnsavedFile = (gameId?: string): FileMetadata => ({ fileIdentifier: '', gameId });

/** Another project may lie in the same place one day: its id is a part of the key. */
export const getTrustKey = ({ fileIdentifier, gameId = '' }: FileMetadata): string =>
  `${gameId} ${fileIdentifier}`;
