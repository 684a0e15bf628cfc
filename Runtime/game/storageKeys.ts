let owner = '';

/** Namespaces the storage keys: games on the same site may use the same storage names. */
export function setStorageOwner(uuid = ''): void {
  owner = uuid && `${uuid}-`;
}
export const getStorageKey = (storage: string): string => `vnrt-storage-${owner}${storage}`;
