import {
  type BrowserProjectRecord,
  getBrowserProject,
  getBrowserProjectIds,
  getFileMetadata,
} from '@editor/storage/browserProjectsDatabase';
import { insertRecentProjectFile, storagePreferences } from '@editor/storage/preferences';
import { browserIndexedDBStorageProviderName } from '@editor/storage/storageProviderNames';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useEffect } from 'react';

/**
 * Only the list of recent projects leads to those in the browser. It is a preference, which browsers write to disk up to
 * minutes after the project itself: a crash in between loses it.
 */
export async function listLostProjects(preferences: Preferences): Promise<void> {
  const isLost = (id: unknown) =>
    !preferences
      .get(storagePreferences.recentProjectFiles)
      .some(({ fileMetadata }) => fileMetadata.fileIdentifier === id);
  const lost: BrowserProjectRecord[] = [];
  for (const id of (await getBrowserProjectIds()).filter(isLost)) {
    const project = await getBrowserProject(String(id));
    if (project) lost.push(project);
  }
  lost.sort((a, b) => a.updatedAt - b.updatedAt);
  for (const project of lost)
    if (isLost(project.id))
      insertRecentProjectFile(preferences, {
        fileMetadata: getFileMetadata(project),
        storageProviderName: browserIndexedDBStorageProviderName,
      });
}

/** Looks for them when the page starts. */
export function LostProjects() {
  const preferences = usePreferences();
  useEffect(() => {
    listLostProjects(preferences).catch((error) =>
      console.error("The projects in this browser can't be listed:", error),
    );
  }, [preferences]);
  return null;
}
