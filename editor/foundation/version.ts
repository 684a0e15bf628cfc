import { engineVersion } from '@core/tables/engineVersion';
import lte from 'semver/functions/lte';
import valid from 'semver/functions/valid';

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

/**
 * Whether lists of choices leave an entry out: it was deprecated before the project was made. What was deprecated
 * later stays, as the project may use it.
 */
export function isDeprecatedSinceProjectCreation(
  project: { getInitialVNVersion(): string },
  metadata: { isDeprecated(): boolean; getDeprecationVNVersion(): string },
): boolean {
  const creationVersion = project.getInitialVNVersion();
  const deprecationVersion = metadata.getDeprecationVNVersion();
  return (
    metadata.isDeprecated() &&
    valid(creationVersion) !== null &&
    valid(deprecationVersion) !== null &&
    lte(deprecationVersion, creationVersion)
  );
}
