/*
 * Checks how project files are listed and named, and how the last authors of cloud projects are
 * looked up. The user service is replaced by a mock, whose calls show how many requests were made.
 */
import type { CloudProject } from '@editor/services/project';
import { userApi } from '@editor/services/user';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { expect, it, vi } from 'vitest';
import { getLastModifiedInfoByProjectId, getProjectFileDisplayName, getProjectFiles } from './projectFiles';

// Vitest moves this above the imports, so projectFiles already gets the mock when it loads.
vi.mock('@editor/services/user', () => ({ userApi: vi.fn() }));
ProductConfig.servicesUrl = 'http://127.0.0.1:1';

const makeProject = (id: string, more: Partial<CloudProject> = {}): CloudProject => ({
  id,
  name: id,
  lastModifiedAt: '2026-01-01',
  ...more,
});

it('lists the newest files first, those without a date last, and none that was deleted', () => {
  // Leaves out the keys of missing values altogether, instead of setting them to undefined.
  const makeFile = (fileIdentifier: string, lastModifiedDate?: number, gameId?: string) => ({
    storageProviderName: 'LocalFile',
    fileMetadata: {
      fileIdentifier,
      ...(lastModifiedDate && { lastModifiedDate }),
      ...(gameId && { gameId }),
    },
  });
  // The deleted project has the latest date and the right game, so its absence can only come from
  // deletedAt. The two undated files stand around a dated one, to show that they keep their order.
  const known = {
    recentProjectFiles: [makeFile('undated'), makeFile('old', 1000, 'moon'), makeFile('undated too')],
    cloudProjects: [
      makeProject('new', { committedAt: '2026-02-02', gameId: 'moon' }),
      makeProject('deleted', { committedAt: '2026-03-03', deletedAt: '2026-03-04', gameId: 'moon' }),
    ],
  };
  const getIds = (gameId?: string) =>
    getProjectFiles(known, gameId).map(({ fileMetadata }) => fileMetadata.fileIdentifier);
  expect(getIds()).toEqual(['new', 'old', 'undated', 'undated too']);
  expect(getIds('moon')).toEqual(['new', 'old']);
});

// Only the last extension goes, and a local path wins over the stored name "Moon". The cloud
// provider isn't in the list, so its internal name is shown, and a missing file name becomes "-".
it.each([
  ['LocalFile', 'C:\\games\\a.b.c', 'Moon', 'a.b (Your computer)'],
  ['LocalFile', '/games/moon.json', undefined, 'moon (Your computer)'],
  ['Cloud', 'some-id', undefined, '- (Cloud)'],
])('names a file of %s with its place', (storageProviderName, fileIdentifier, name, displayName) => {
  const providers = [{ internalName: 'LocalFile', name: msg('Your computer') } as StorageProvider];
  const fileMetadata = { fileIdentifier, ...(name && { name }) };
  expect(getProjectFileDisplayName({ storageProviderName, fileMetadata }, providers)).toBe(displayName);
});

it('asks in one request who else saved projects, and for nothing when nobody did', async () => {
  // The only author is the user, so there is nobody to ask about.
  const saved = { committedAt: '2026-02-02', currentVersion: 'v2' };
  expect(
    await getLastModifiedInfoByProjectId([makeProject('own', { ...saved, lastCommittedBy: 'ada' })], 'ada'),
  ).toEqual({});
  expect(userApi).not.toHaveBeenCalled();

  // Answers a single request. Both projects have the same author, whose profile must serve for the
  // two.
  vi.mocked(userApi).mockResolvedValueOnce({ ben: { id: 'ben', username: 'Ben' } } as never);
  const projects = ['a', 'b'].map((id) => makeProject(id, { ...saved, lastCommittedBy: 'ben' }));
  const info = {
    lastModifiedByUsername: 'Ben',
    lastModifiedAt: Date.parse('2026-02-02'),
    lastKnownVersionId: 'v2',
  };
  expect(await getLastModifiedInfoByProjectId(projects, 'ada')).toEqual({ a: info, b: info });
  // Counts the calls of the whole test, the first lookup included.
  expect(userApi).toHaveBeenCalledOnce();
});
