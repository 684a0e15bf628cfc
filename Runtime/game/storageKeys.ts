let owner = '';

/** Namespaces the storage keys: games on the same site may use the same storage names. */
export function setStorageOwner(projectUuid = ''): void {
  owner = projectUuid && `${projectUuid}-`;
}
export const getStorageKey = (storage: string): string => `vnrt-storage-${owner}${storage}`;
