let owner = '';

/** A site can hold many games, whose storages may well have the same names: each game finds only its own. */
export function setStorageOwner(projectUuid = ''): void {
  owner = projectUuid && `${projectUuid}-`;
}
export const getStorageKey = (storage: string): string => `vnrt-storage-${owner}${storage}`;
