/*
 * Checks the pure functions behind the dashboard list: how games and files become items, how these
 * are sorted and searched, and how long a deleted project can be restored. Small factories build
 * partial objects and cast them, so only the fields that the functions read are filled in. Results
 * are compared as names, which keeps the expected orders readable.
 */
import type { Game } from '@editor/services/game';
import type { CloudProject } from '@editor/services/project';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { expect, it } from 'vitest';
import {
  type GameDashboardItem,
  getActiveItems,
  getDeletedItems,
  getTimeLeft,
  isDeletedCloudProjectRestorable,
  type OpenedProject,
  searchItems,
  sortActiveItems,
} from './dashboardItems';

/**
 * The id doubles as the name. The update time is in seconds, unlike the dates of files, so 1
 * counts as 1000 ms when sorting.
 */
const makeGame = (id: string, more: Partial<Game> = {}): Game =>
  ({ id, gameName: id, savedStatus: 'saved', updatedAt: 1, ...more }) as Game;
const makeFile = (name: string, gameId?: string, lastModifiedDate?: number) =>
  ({
    storageProviderName: 'LocalFile',
    fileMetadata: { fileIdentifier: `/${name}.json`, name, gameId, lastModifiedDate },
  }) as FileMetadataAndStorageProviderName;
/**
 * Joins the game's name and those of its files, as in 'Moon,moon-2,moon'. The name of a deleted
 * project is used only when there is neither.
 */
const nameOf = ({ game, projectFiles, deletedCloudProject }: GameDashboardItem) =>
  [game?.gameName, ...(projectFiles ?? []).map(({ fileMetadata }) => fileMetadata.name)]
    .filter(Boolean)
    .join() || deletedCloudProject?.name;

const makeOpened = (gameId: string): OpenedProject => ({
  gameId,
  name: 'Opened',
  fileMetadata: null,
  storageProviderName: 'Cloud',
});

it('puts each file with its game or by itself, and hides what is left of unsaved projects', () => {
  const games = [makeGame('Moon'), makeGame('Draft', { savedStatus: 'draft' })];
  const files = [
    makeFile('moon-2', 'Moon'),
    makeFile('other', 'Unknown'),
    makeFile('moon', 'Moon'),
    makeFile('old'),
  ];
  // 'Draft' is dropped because it has no files and isn't open. 'other' names a game that isn't in
  // the list, so it stands by itself just like 'old', which names none.
  expect(getActiveItems(games, files, null).map(nameOf)).toEqual(['Moon,moon-2,moon', 'other', 'old']);
  // The same draft is kept as soon as its project is the open one.
  expect(getActiveItems(games, files, makeOpened('Draft')).map(nameOf)).toContain('Draft');
});

it('shows the open project first among the latest only, also when it is in no list', () => {
  const items = getActiveItems(
    [makeGame('Old', { cachedTotalSessionsCount: 5 }), makeGame('New', { updatedAt: 2 })],
    [makeFile('file', undefined, 5000)],
    null,
  );
  const sort = (...options: [Parameters<typeof sortActiveItems>[1], string?]) => {
    const [order, gameId] = options;
    return sortActiveItems(items, order, gameId ? makeOpened(gameId) : null).map(nameOf);
  };
  // The file dates from 5000 ms, 'New' from 2 s and 'Old' from 1 s, which gives 5000, 2000 and
  // 1000.
  expect(sort('lastModifiedAt')).toEqual(['file', 'New', 'Old']);
  expect(sort('lastModifiedAt', 'Old')).toEqual(['Old', 'file', 'New']);
  expect(sort('lastModifiedAt', 'Unknown')).toEqual(['Opened', 'file', 'New', 'Old']);
  // The open project isn't moved up when sorting by sessions. 'Old' has 5, the other two count as
  // 0 and keep the order they had before, since the sort is stable.
  expect(sort('totalSessions', 'New')).toEqual(['Old', 'New', 'file']);

  // After a logout, nothing lists the projects of the cloud.
  const [saved] = sortActiveItems([], 'lastModifiedAt', {
    ...makeOpened('Maze'),
    fileMetadata: { fileIdentifier: 'maze' },
  });
  expect(saved!.projectFiles![0]!.storageProviderName).toBe('Cloud');
});

it('finds items by any word in a name of theirs', () => {
  const items = [
    ...getActiveItems([makeGame('Café Racer')], [makeFile('Moon base'), makeFile('Sun')], null),
    ...getDeletedItems([{ id: '1', name: 'Old moon', lastModifiedAt: '', deletedAt: '2026-01-01' }]),
  ];
  // Each item matches just one of the two words, and case and accents don't matter. The names are
  // sorted here because the ranking isn't what is tested.
  expect(searchItems(items, 'moon cafe').map(nameOf).sort()).toEqual(['Café Racer', 'Moon base', 'Old moon']);
  expect(searchItems(items, 'mars')).toEqual([]);
});

it('tells how long a deleted project can be restored', () => {
  const deletedMinutesAgo = (minutes: number) =>
    ({ deletedAt: new Date(Date.now() - minutes * 60_000).toISOString() }) as CloudProject;
  const limits = { deletedProjectRetentionInDays: 30, projectRestorationTimeWindowInSeconds: 3600 };
  // The window of 3600 s is 60 minutes, of which 10 have passed. Rounding up absorbs the
  // milliseconds that go by between the two readings of the clock.
  expect(getTimeLeft(deletedMinutesAgo(10), limits)).toEqual({ minutesLeftToRestore: 50 });
  // The window is over after two hours, so the days until erasure are told instead: 30 days less 2
  // hours rounds up to 30.
  expect(getTimeLeft(deletedMinutesAgo(120), limits)).toEqual({ daysLeftBeforeErasure: 30 });
  expect(getTimeLeft(deletedMinutesAgo(31 * 24 * 60), limits)).toBeNull();
  expect(isDeletedCloudProjectRestorable(deletedMinutesAgo(50), 3600)).toBe(true);
  expect(isDeletedCloudProjectRestorable(deletedMinutesAgo(70), 3600)).toBe(false);
  // The 70 minutes that were too long for a window of 3600 s are fine here, because -1 means no
  // limit.
  expect(isDeletedCloudProjectRestorable(deletedMinutesAgo(70), -1)).toBe(true);
});
