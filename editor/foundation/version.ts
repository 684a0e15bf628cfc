import { engineVersion } from '@core/tables/engineVersion';

const gitHash = import.meta.env.GIT_HASH || '0'.repeat(40);

/** Written when the page is built. */
const versionMetadata = {
  version: engineVersion,
  gitHash,
  versionWithHash: `${engineVersion}-${gitHash}`,
};

export const getAppVersion = (): string => versionMetadata.version;

/** Changes with every build: used as a cache buster. */
export const getAppVersionWithHash = (): string => versionMetadata.versionWithHash;

let coreLibraryVersion: string | undefined;

/** "Unknown" permanently when the core library isn't loaded at the first call. */
export function getCoreLibraryVersion(): string {
  coreLibraryVersion ??= globalThis.vn?.VersionWrapper.fullString() ?? 'Unknown';
  return coreLibraryVersion;
}
