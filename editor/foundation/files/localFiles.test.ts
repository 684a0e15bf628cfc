/*
 * Runs batch downloads and folder archiving against a fake channel to the desktop side. Its invoke
 * rejects URLs with "broken" in them, and the archive test replaces that answer with a size in
 * bytes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { archiveLocalFolder } from './archiveLocalFolder';
import { downloadUrlsToLocalFiles } from './downloadUrlsToLocalFiles';

/**
 * The mock below is moved above the imports, so what it uses must be hoisted too.
 */
const { channels } = vi.hoisted(() => ({
  channels: { invoke: vi.fn(), sendSync: () => 'http://127.0.0.1:1/templates/' },
}));
// Whatever module is asked for, the same fake comes back.
vi.mock('../optionalRequire', () => ({ optionalRequire: () => channels }));

const urlContainers = ['a', 'broken', 'c'].map((name) => ({
  url: `https://host.example/${name}`,
  filePath: `/game/${name}`,
}));

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'info').mockReturnValue();
  channels.invoke.mockReset().mockImplementation(async (_, url) => {
    if (url.includes('broken')) throw new Error('no answer');
  });
});

test('a download that fails twice is a result among the others', async () => {
  const onProgress = vi.fn();
  const results = await downloadUrlsToLocalFiles({ urlContainers, onProgress, throwIfAnyError: false });
  expect(results).toHaveLength(3);
  expect(results.filter(({ error }) => error)).toEqual([
    {
      item: urlContainers[1],
      error: new Error('Failed to download file from https://host.example/broken: no answer'),
    },
  ]);
  // The two good files take one call each and the broken one takes two: 1 + 2 + 1 = 4.
  expect(channels.invoke).toHaveBeenCalledTimes(4);
  // The failed file counts as done too.
  expect(onProgress.mock.calls).toEqual([
    [0, 3],
    [1, 3],
    [2, 3],
  ]);
});

test('a failure can fail the whole batch', async () => {
  const batch = { urlContainers, onProgress: () => {}, throwIfAnyError: true };
  await expect(downloadUrlsToLocalFiles(batch)).rejects.toThrow('Failed to download file from ');
});

test('an archive that is too large says by how much', async () => {
  // 300,000,000 bytes pass without a limit, and are 300 MB in the message.
  channels.invoke.mockResolvedValue(300_000_000);
  const archive = { path: '/game', outputFilename: '/game.zip' };
  expect(await archiveLocalFolder(archive)).toBe('/game.zip');
  await expect(archiveLocalFolder({ ...archive, sizeLimit: 250_000_000 })).rejects.toThrow(
    'Archive is of size 300 MB, which is above the limit allowed of 250 MB.',
  );
});
