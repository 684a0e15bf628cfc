import type { Game } from '@editor/services/game';
import type { CloudProject } from '@editor/services/project';
import type { FileMetadata, FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { buildMultiKeySearchQuery, fuzzySearchOptions } from '@ui/search/fuzzySearch';
import Fuse from 'fuse.js';

/** A registered game with its project files, a project whose game isn't registered, or a deleted project of the cloud. */
export interface GameDashboardItem {
  game?: Game;
  projectFiles?: readonly FileMetadataAndStorageProviderName[];
  deletedCloudProject?: CloudProject;
}

export type GamesListOrder = 'lastModifiedAt' | 'totalSessions' | 'weeklySessions';
export type GamesListFilter = 'active' | 'deleted';

export interface OpenedProject {
  /** The project's UUID. */
  gameId: string;
  name: string;
  /** Null for a project that was never saved. */
  fileMetadata: FileMetadata | null;
  /** Where it was saved, or would be. */
  storageProviderName: string;
}

export const isOpenedProject = (
  { game, projectFiles }: GameDashboardItem,
  opened: OpenedProject | null,
): boolean =>
  !!opened &&
  (game?.id === opened.gameId ||
    !!projectFiles?.some(
      ({ fileMetadata }) =>
        fileMetadata.gameId === opened.gameId &&
        fileMetadata.fileIdentifier === (opened.fileMetadata ?? unsavedFile).fileIdentifier,
    ));

const unsavedFile = { fileIdentifier: 'unsaved-project' };

/** Stands for an open project that is in no list: one that was never saved, or one of the cloud after a logout. */
const makeItemOfOpenedProject = ({
  gameId,
  name,
  fileMetadata,
  storageProviderName,
}: OpenedProject): GameDashboardItem => ({
  projectFiles: [
    fileMetadata
      ? { storageProviderName, fileMetadata }
      : { storageProviderName: '', fileMetadata: { ...unsavedFile, name, gameId } },
  ],
});

/** Each file is in one item. */
export function getActiveItems(
  games: readonly Game[],
  files: readonly FileMetadataAndStorageProviderName[],
  opened: OpenedProject | null,
): GameDashboardItem[] {
  const gameIds = new Set(games.map(({ id }) => id));
  return [
    ...games
      .map((game) => ({
        game,
        projectFiles: files.filter(({ fileMetadata }) => fileMetadata.gameId === game.id),
      }))
      // A draft without files is what is left of a project that was never saved.
      .filter(
        ({ game, projectFiles }) =>
          game.savedStatus !== 'draft' || projectFiles.length > 0 || game.id === opened?.gameId,
      ),
    ...files
      .filter(({ fileMetadata }) => !fileMetadata.gameId || !gameIds.has(fileMetadata.gameId))
      .map((file) => ({ projectFiles: [file] })),
  ];
}

/** The latest deletion first. */
export const getDeletedItems = (cloudProjects: readonly CloudProject[]): GameDashboardItem[] =>
  cloudProjects
    .filter(({ deletedAt }) => deletedAt)
    .sort((a, b) => Date.parse(b.deletedAt!) - Date.parse(a.deletedAt!))
    .map((deletedCloudProject) => ({ deletedCloudProject }));

/** In milliseconds; 0 when it isn't known. */
function getLastModifiedAt({ game, projectFiles }: GameDashboardItem): number {
  if (projectFiles?.length)
    return Math.max(...projectFiles.map(({ fileMetadata }) => fileMetadata.lastModifiedDate ?? 0));
  return (game?.updatedAt ?? 0) * 1000;
}

/** The greatest value comes first. */
const orderValues: Record<GamesListOrder, (item: GameDashboardItem) => number> = {
  lastModifiedAt: getLastModifiedAt,
  totalSessions: ({ game }) => game?.cachedTotalSessionsCount ?? 0,
  weeklySessions: ({ game }) => game?.cachedLastWeekSessionsCount ?? 0,
};

/** What the user works on comes first among the latest. */
export function sortActiveItems(
  items: readonly GameDashboardItem[],
  order: GamesListOrder,
  opened: OpenedProject | null,
): GameDashboardItem[] {
  const sorted = [...items].sort((a, b) => orderValues[order](b) - orderValues[order](a));
  if (!opened || order !== 'lastModifiedAt') return sorted;
  const current = sorted.find((item) => isOpenedProject(item, opened)) ?? makeItemOfOpenedProject(opened);
  return [current, ...sorted.filter((item) => item !== current)];
}

const searchedFields = ['game.gameName', 'projectFiles.fileMetadata.name', 'deletedCloudProject.name'];

/** Finds the games that have any of the words in a name, the best match first. */
export const searchItems = (items: readonly GameDashboardItem[], text: string): GameDashboardItem[] =>
  new Fuse(items, { ...fuzzySearchOptions, keys: searchedFields })
    .search(buildMultiKeySearchQuery(text, searchedFields))
    .map(({ item }) => item);

/** What the service allows, as long as it allows it. */
export const isDeletedCloudProjectRestorable = (
  { deletedAt }: CloudProject,
  windowInSeconds: number | null | undefined,
): boolean =>
  windowInSeconds === null ||
  windowInSeconds === undefined ||
  windowInSeconds === -1 ||
  (!!deletedAt && Date.now() - Date.parse(deletedAt) <= windowInSeconds * 1000);

interface RestorationLimits {
  deletedProjectRetentionInDays?: number;
  /** -1 for no limit. */
  projectRestorationTimeWindowInSeconds?: number;
}

const dayMs = 86_400_000;

/** How long a deleted project can be restored, or stays at all. Null when that isn't known, or over. */
export function getTimeLeft(
  { deletedAt }: CloudProject,
  {
    deletedProjectRetentionInDays: retentionInDays,
    projectRestorationTimeWindowInSeconds: windowInSeconds,
  }: RestorationLimits,
): { minutesLeftToRestore: number } | { daysLeftBeforeErasure: number } | null {
  if (!deletedAt || retentionInDays === undefined) return null;
  const elapsedMs = Date.now() - Date.parse(deletedAt);
  const retentionMs = retentionInDays * dayMs;
  const windowMs = windowInSeconds === undefined || windowInSeconds === -1 ? null : windowInSeconds * 1000;
  if (windowMs !== null && windowMs < retentionMs && elapsedMs < windowMs)
    return { minutesLeftToRestore: Math.ceil((windowMs - elapsedMs) / 60_000) };
  const daysLeftBeforeErasure = Math.ceil((retentionMs - elapsedMs) / dayMs);
  return daysLeftBeforeErasure > 0 ? { daysLeftBeforeErasure } : null;
}
