/*
 * Gathers the project files that the editor knows, and finds out who else last saved those in the
 * cloud. The plain functions do the work on the lists they are given; the hooks feed them from the
 * preferences and the signed-in user, and recompute when these change. Files from both sources
 * share one shape, so they can be sorted, filtered by game and named alike.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import type { CloudProject } from '@editor/services/project';
import { getCloudProjectFile } from '@editor/storage/cloud/getCloudProjectFile';
import { storagePreferences } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName, StorageProvider } from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { useMemo } from 'react';

interface KnownProjects {
  recentProjectFiles: readonly FileMetadataAndStorageProviderName[];
  /** Null until they are loaded. */
  cloudProjects: readonly CloudProject[] | null;
}

/** Returns all files that the editor knows, or those of one game: the newest first, and those without a date last. */
export function getProjectFiles(
  { recentProjectFiles, cloudProjects }: KnownProjects,
  gameId?: string,
): FileMetadataAndStorageProviderName[] {
  // Until the cloud projects are loaded, the list holds the recent files alone.
  const inCloud = (cloudProjects ?? []).filter(({ deletedAt }) => !deletedAt).map(getCloudProjectFile);
  const getDate = ({ fileMetadata }: FileMetadataAndStorageProviderName): number =>
    fileMetadata.lastModifiedDate ?? Number.NEGATIVE_INFINITY;
  // Equal dates are compared first because two missing ones would give -Infinity minus -Infinity,
  // which is NaN and no valid order. As sorting is stable, such files keep their order, recent
  // ones before those of the cloud. The new array leaves the preference's own list unsorted.
  return [...recentProjectFiles, ...inCloud]
    .filter(({ fileMetadata }) => gameId === undefined || fileMetadata.gameId === gameId)
    .sort((a, b) => (getDate(a) === getDate(b) ? 0 : getDate(b) - getDate(a)));
}

/**
 * Without a game id it returns the files of all games. The array stays the same one until an input
 * changes.
 */
export function useProjectFilesForGame(gameId?: string): FileMetadataAndStorageProviderName[] {
  const recentProjectFiles = usePreference(storagePreferences.recentProjectFiles);
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  return useMemo(
    () => getProjectFiles({ recentProjectFiles, cloudProjects }, gameId),
    [recentProjectFiles, cloudProjects, gameId],
  );
}

/** Who last saved a project of the cloud, where it wasn't the user. */
export interface LastModifiedInfo {
  lastModifiedByUsername: string | null;
  lastModifiedByIconUrl?: string;
  /** In milliseconds. */
  lastModifiedAt: number;
  /** The newest version of the project. */
  lastKnownVersionId?: string;
}

/** By project. Never rejects: without it, the user's own name is shown. */
export async function getLastModifiedInfoByProjectId(
  cloudProjects: readonly CloudProject[],
  userId: string,
): Promise<Record<string, LastModifiedInfo>> {
  // Drops projects that were never saved, have no known author or were last saved by the user, so
  // each one left needs a profile.
  const saved = cloudProjects.flatMap(({ id, committedAt, lastCommittedBy, currentVersion }) =>
    committedAt && lastCommittedBy && lastCommittedBy !== userId
      ? [{ id, committedAt, lastCommittedBy, currentVersion }]
      : [],
  );
  try {
    // Several projects can share an author, who is asked for once: two projects saved by "ben"
    // give one id.
    const ids = new Set(saved.map(({ lastCommittedBy }) => lastCommittedBy));
    const profiles = await getUserPublicProfilesByIds([...ids]);
    return Object.fromEntries(
      saved.flatMap(({ id, committedAt, lastCommittedBy, currentVersion }) => {
        const profile = profiles[lastCommittedBy];
        // An author without a profile leaves the project out, just as if the user had saved it.
        if (!profile) return [];
        // The icon and the version are added only when they exist, so their keys are absent
        // otherwise.
        const info: LastModifiedInfo = {
          lastModifiedByUsername: profile.username,
          lastModifiedAt: Date.parse(committedAt),
          ...(profile.iconUrl && { lastModifiedByIconUrl: profile.iconUrl }),
          ...(currentVersion && { lastKnownVersionId: currentVersion }),
        };
        return [[id, info]];
      }),
    );
  } catch (error) {
    console.error('Error while fetching public profiles of contributors of projects:', error);
    // A failed request costs the info of all projects, as they share it.
    return {};
  }
}

/**
 * One constant object, so that renders without loaded info don't each get a new one and set off
 * effects or memos that depend on it.
 */
const unknownInfo: Record<string, LastModifiedInfo> = {};

export function useLastModifiedInfoByProjectId(): Record<string, LastModifiedInfo> {
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const { value = unknownInfo } = useLoaded(
    async () => (userId && cloudProjects ? getLastModifiedInfoByProjectId(cloudProjects, userId) : null),
    [cloudProjects, userId],
  );
  return value;
}

export const findStorageProviderByInternalName = (
  storageProviders: readonly StorageProvider[],
  name: string,
): StorageProvider | undefined => storageProviders.find(({ internalName }) => internalName === name);

/** The name of a project's file, with the place where it is. */
export function getProjectFileDisplayName(
  { fileMetadata, storageProviderName }: FileMetadataAndStorageProviderName,
  storageProviders: readonly StorageProvider[],
): string {
  const provider = findStorageProviderByInternalName(storageProviders, storageProviderName);
  // Only local files are named by their path. Both kinds of slash separate folders, and the text
  // from the last dot on is removed: "a.b.c" becomes "a.b". For other providers this is false, and
  // the next line moves on to the stored name.
  const fileName =
    storageProviderName === localFileStorageProviderName &&
    fileMetadata.fileIdentifier
      .split(/[/\\]/)
      .at(-1)!
      .replace(/\.[^.]*$/, '');
  // A provider that isn't in the list is shown by its internal name.
  const place = provider ? i18n._(provider.name) : storageProviderName;
  // Empty names are skipped too: a file called just ".json" has nothing left without its
  // extension.
  return `${fileName || fileMetadata.name || '-'} (${place})`;
}
