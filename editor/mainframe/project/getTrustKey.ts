import type { FileMetadata } from '@editor/storage/FileMetadata';

/** Another project may lie in the same place one day: its id is a part of the key. */
export const getTrustKey = ({ fileIdentifier, gameId = '' }: FileMetadata): string =>
  `${gameId} ${fileIdentifier}`;
