/*
 * Runs the file service against real files in a temporary folder and checks what pages rely on:
 * batches that act like a sequence, files that stay readable while they are replaced, and lookups
 * that survive vanishing files and silent disks. The tests share that folder and one window, so
 * each test uses names of its own, and what the service remembers for the window carries over.
 * File system functions are replaced only where a test needs a race or a disk that hangs.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { access, realpath, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { FileOperation } from '../channels';
import { createTestProcess } from '../testing/RecordingShell';
import { groupIndependent } from './fileOperations';
import { fileService } from './fileService';

// With spy, the real functions still run, but a test can override single ones and count their
// calls.
vi.mock('node:fs/promises', { spy: true });

const window = createTestProcess().shell.windows.create();
const event = { sender: window.webContents, window };
const folder = mkdtempSync(join(tmpdir(), 'kelvaro-files-'));
const at = (...names: string[]): string => join(folder, ...names);
const write = (path: string, content: string): FileOperation => ({ type: 'write', path, content });
const copy = (source: string, destination: string): FileOperation => ({ type: 'copy', source, destination });

test('a batch has the same effect as its operations in sequence', async () => {
  mkdirSync(at('out', 'old'), { recursive: true });
  const failures = await fileService.apply(event, [
    write(at('out', 'lost'), 'lost'),
    { type: 'clearFolder', path: at('out') },
    write(at('out', 'a'), 'first'),
    copy(at('out', 'a'), at('out', 'deep', 'b')),
    write(at('out', 'a'), 'second'),
    copy(at('out', 'missing'), at('out', 'c')),
    copy(at('out', 'a'), at('out', 'd')),
    { type: 'remove', path: at('out', 'a') },
    // Only regular files are copied.
    copy(at('out', 'deep'), at('out', 'deeper')),
  ]);
  // A failure names the position of its operation in the batch: 5 is the copy of the missing file,
  // 8 the copy of a folder. Neither stops the operations after it, since the copy at 6 still makes
  // "d".
  expect(failures).toMatchObject([5, 8].map((index) => ({ index, error: { code: 'ENOENT' } })));
  const { files } = await fileService.survey(event, { folders: [at('out'), at('nowhere')], texts: [] });
  // The five characters cut off after the folder are "out" and the separators on both sides of it.
  // The folder "nowhere" doesn't exist and adds nothing.
  expect(files.map(({ path }) => path.slice(folder.length + 5)).sort()).toEqual(['d', 'deep/b']);
  expect(readFileSync(at('out', 'deep', 'b'), 'utf8')).toBe('first');
  expect(readFileSync(at('out', 'd'), 'utf8')).toBe('second');
});

test('a file that another program removes while its folder is surveyed is left out', async () => {
  mkdirSync(at('busy'));
  for (const name of ['kept', 'temporary']) writeFileSync(at('busy', name), '');
  // The first stat deletes the file before it looks at its own path. Whichever of the two files is
  // asked about first, the temporary one is gone by then.
  vi.mocked(stat).mockImplementationOnce(async (path) => {
    rmSync(at('busy', 'temporary'));
    return statSync(path);
  });
  const { files } = await fileService.survey(event, { folders: [at('busy')], texts: [] });
  expect(files).toMatchObject([{ path: at('busy', 'kept'), size: 0 }]);
});

test('a game finds its files while its folder is cleared and written again', async () => {
  const names = Array.from({ length: 40 }, (_, index) => at('game', 'assets', `${index}.png`));
  const writeGame = () =>
    fileService.apply(event, [
      { type: 'clearFolder', path: at('game') },
      ...names.map((name) => write(name, 'whole')),
    ]);
  await writeGame();
  // The batch doesn't write this file, so clearing has to remove it. The count at the end would be
  // 41 if it stayed.
  writeFileSync(at('game', 'assets', 'old.png'), '');
  let isWritten = false;
  const written = Promise.resolve(writeGame()).then(() => {
    isWritten = true;
  });
  // Each round reads the 40 files synchronously, and a missing one would throw. Waiting for
  // setImmediate between rounds lets the batch make progress, so the reads fall between its steps.
  while (!isWritten) {
    expect(names.map((name) => readFileSync(name, 'utf8'))).toEqual(names.map(() => 'whole'));
    await new Promise(setImmediate);
  }
  await written;
  expect(readdirSync(at('game', 'assets'))).toHaveLength(names.length);
});

test('a file is copied again once the original or the copy has changed', async () => {
  const [original, game] = [at('hero.png'), at('preview')];
  const other = at('other.png');
  const play = async (source = original) => {
    const operations = [{ type: 'clearFolder', path: game } as const, copy(source, join(game, 'hero.png'))];
    expect(await fileService.apply(event, operations)).toEqual([]);
    return readFileSync(join(game, 'hero.png'), 'utf8');
  };
  // The texts in this test have three letters each, so a change never shows in the size of a file.
  for (const [path, text] of Object.entries({ [original]: 'red', [other]: 'tan' })) writeFileSync(path, text);
  expect(await play()).toBe('red');
  const { ino } = statSync(join(game, 'hero.png'));
  expect(await play()).toBe('red');
  // The same inode number shows that the second run left the file in place, although the batch
  // began by clearing its folder.
  expect(statSync(join(game, 'hero.png')).ino).toBe(ino);
  writeFileSync(original, 'sky');
  expect(await play()).toBe('sky');
  writeFileSync(join(game, 'hero.png'), 'bad');
  expect(await play()).toBe('sky');
  // The destination is unchanged since the last run, but it came from another source, so it has to
  // be copied again.
  expect(await play(other)).toBe('tan');
  rmSync(other);
  // The source is gone, so the copy fails. The file from the previous run must not survive in its
  // place, because the folder was to be cleared.
  await fileService.apply(event, [{ type: 'clearFolder', path: game }, copy(other, join(game, 'hero.png'))]);
  expect(existsSync(join(game, 'hero.png'))).toBe(false);
});

test('files that have nothing to do with each other are written together', () => {
  const sizes = (operations: FileOperation[]) => groupIndependent(operations).map((group) => group.length);
  // Two copies may share a source, as reading it twice does no harm. In the next case the copy
  // reads what the write makes, so it needs a later group.
  expect(sizes([write('a', ''), write('b', ''), copy('x', 'c'), copy('x', 'd')])).toEqual([4]);
  expect(sizes([write('a', ''), copy('a', 'b')])).toEqual([1, 1]);
  // A group holds at most 16 operations, even if more are independent: 70 are split into four
  // times 16 and a rest of 6.
  expect(sizes(Array.from({ length: 70 }, (_, index) => write(`${index}`, '')))).toEqual([16, 16, 16, 16, 6]);
});

test('files are found by their extensions, at any depth, beside folders that cannot be read', async () => {
  mkdirSync(at('resources', 'deep'), { recursive: true });
  // Nothing finds a folder again whose name isn't UTF-8. Other systems don't have any.
  if (process.platform === 'linux') mkdirSync(Buffer.from(at('resources', 'caf\xe9'), 'latin1'));
  for (const name of ['a.PNG', 'deep/b.png', 'deep/c.txt', 'deep/exported.png'])
    writeFileSync(at('resources', name), '');
  // The list names its files relative to the folder that it lies in. It rules out
  // deep/exported.png, whose extension would match otherwise.
  writeFileSync(at('resources', '.kelvaro-export.json'), '["deep/exported.png"]');
  const found = await fileService.findFiles(event, at('resources'), ['.png', '.jpg']);
  expect(found.sort()).toEqual([at('resources', 'a.PNG'), at('resources', 'deep', 'b.png')]);
});

test('a file is never seen half written, and keeps its content when writing fails', async () => {
  writeFileSync(at('project.json'), 'before');
  // The parent of this path is a file, not a folder, so nothing can be written there.
  await expect(fileService.write(event, at('project.json', 'x'), 'new')).rejects.toThrow();
  await fileService.write(event, at('project.json'), new TextEncoder().encode('after'));
  expect(await fileService.readText(event, at('project.json'))).toBe('after');
  await expect(fileService.readText(event, at('missing'))).rejects.toMatchObject({ code: 'ENOENT' });
});

test('a disk that does not answer keeps only those waiting who ask for its files', async () => {
  // These promises never settle, like questions to a disk that hangs. The calls below are
  // therefore not awaited, or the test would hang too.
  vi.mocked(access)
    .mockClear()
    .mockReturnValue(new Promise(() => {}));
  const silent = at('silent', 'a.png');
  const copies = [{ source: at('project.json'), destination: silent, companions: [] }];
  void fileService.exists(event, silent);
  void fileService.survey(event, { folders: [silent], texts: [] });
  void fileService.copyBesideOthers(event, copies);
  // Each of the three functions asks about the silent path first and gets no further.
  await expect.poll(() => vi.mocked(access).mock.calls).toEqual([[silent], [silent], [silent]]);
  void fileService.findMissing(event, [silent, at('silent', 'b.png')]);
  // A few of them would take all threads for files.
  vi.mocked(realpath)
    .mockClear()
    .mockReturnValue(new Promise(() => {}));
  void fileService.findFilesOutside(event, null, [silent, at('silent', 'b.png')]);
  await new Promise(setImmediate);
  // Two paths in the same silent folder cost one question, not two: findMissing raises the count
  // for access from 3 to 4, and findFilesOutside calls realpath once.
  expect([vi.mocked(access).mock.calls.length, vi.mocked(realpath).mock.calls.length]).toEqual([4, 1]);
  vi.mocked(realpath).mockReset();
  // After the reset, access asks the real disk again, which the last check needs.
  vi.mocked(access).mockReset();
  expect(await fileService.exists(event, at('project.json'))).toBe(true);
});
