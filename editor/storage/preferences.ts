import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { hasService } from '@foundation/services/serviceUrls';
import type { FileMetadataAndStorageProviderName } from './FileMetadata';
import { getDefaultProjectsFolder } from './projectsFolder';
import { browserIndexedDBStorageProviderName, cloudStorageProviderName } from './storageProviderNames';

type RecentFile = FileMetadataAndStorageProviderName;

function isRecentFile(entry: unknown): entry is RecentFile {
  const { fileMetadata, storageProviderName } = SafeExtractor.extractObject(entry) ?? {};
  const { fileIdentifier, lastModifiedDate } = SafeExtractor.extractObject(fileMetadata) ?? {};
  return (
    typeof fileIdentifier === 'string' &&
    typeof (lastModifiedDate ?? 0) === 'number' &&
    typeof storageProviderName === 'string'
  );
}

export const storagePreferences = definePreferences({
  /** Newest first. */
  recentProjectFiles: preference<readonly RecentFile[]>([], undefined, (stored) =>
    Array.isArray(stored) ? stored.filter(isRecentFile) : undefined,
  ),
  newProjectsDefaultFolder: preference(getDefaultProjectsFolder),
  newProjectsDefaultStorageProviderName: preference<string>(() =>
    hasService('project') ? cloudStorageProviderName : browserIndexedDBStorageProviderName,
  ),
});

const isSameFile = (a: RecentFile, b: RecentFile): boolean =>
  a.fileMetadata.fileIdentifier === b.fileMetadata.fileIdentifier;

export function removeRecentProjectFile({ get, set }: Preferences, entry: RecentFile): void {
  const { recentProjectFiles } = storagePreferences;
  set(
    recentProjectFiles,
    get(recentProjectFiles).filter((other) => !isSameFile(other, entry)),
  );
}

export function insertRecentProjectFile({ get, set }: Preferences, entry: RecentFile): void {
  // Cloud projects are listed by their service.
  if (entry.storageProviderName === cloudStorageProviderName) return;
  const { recentProjectFiles } = storagePreferences;
  const others = get(recentProjectFiles).filter((other) => !isSameFile(other, entry));
  set(recentProjectFiles, [entry, ...others]);
}
