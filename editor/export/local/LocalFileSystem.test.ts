import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FileOperation } from '@app/channels';
import { createCoreLibrary } from '@core/initialize';
import { localModules, makeFolder } from '@editor/app-desktop/testing/localModules';
import { beforeEach, expect, it, vi } from 'vitest';
import { LocalFileSystem } from './LocalFileSystem';

/**
 * Hoisted, because the mock's factory below is moved above the imports and would run before an
 * ordinary constant exists.
 */
const asked = vi.hoisted((): string[] => []);
const download = vi.hoisted(() => vi.fn());
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules, makeFolder } = await import('@editor/app-desktop/testing/localModules');
  const fs = {
    ...localModules.fs,
    exists(path: string) {
      asked.push(path);
      return existsSync(path);
    },
    // The synchronous flush that `ask` uses. It performs writes alone, skips other operations, and
    // reports no failures.
    apply(operations: FileOperation[]) {
      for (const each of operations) if (each.type === 'write') writeFileSync(each.path, each.content);
      return [];
    },
    readFolder: (path: string) =>
      readdirSync(path, { withFileTypes: true }).map((entry) => ({
        name: entry.name,
        isFile: entry.isFile(),
      })),
  };
  // There is no synchronous `claimTemporaryFolder` here, so a test has to get its folder through
  // the promise or mock `getTemporaryFolder`.
  const system = { promises: { claimTemporaryFolder: async () => makeFolder() } };
  const modules = {
    ...localModules,
    fs,
    system,
    channels: { invoke: download, sendSync: () => 'http://127.0.0.1:1/templates/' },
  };
  return { isDesktop: true, optionalRequire: (name: keyof typeof modules) => modules[name] ?? null };
});
vi.stubGlobal('vn', createCoreLibrary());

let folder: string;
const at = (...names: string[]): string => join(folder, ...names);
beforeEach(() => {
  folder = makeFolder();
  // Emptied in place, since the mock keeps pushing to this same array.
  asked.length = 0;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Vitest calls the returned function after each test.
  return () => {
    rmSync(folder, { recursive: true });
    vi.restoreAllMocks();
  };
});

it('serves an export from prefetched data, and writes everything at the end', async () => {
  mkdirSync(at('runtime'));
  writeFileSync(at('runtime', 'index.html'), 'template');
  writeFileSync(at('picture.png'), 'picture');
  const files = new LocalFileSystem();
  await files.prepare({ folders: [at('runtime')], texts: [at('runtime', 'index.html')] });
  const fileSystem = files.makeAbstractFileSystem();

  expect(fileSystem.fileExists(at('runtime', 'index.html'))).toBe(true);
  expect(fileSystem.fileExists(at('runtime', 'missing.js'))).toBe(false);
  const page = `${fileSystem.readFile(at('runtime', 'index.html'))}, filled`;
  fileSystem.mkDir(at('game'));
  // Clearing forgets the files known below the folder, so it has to come before the write: the
  // other way round, `index.html` would be forgotten too.
  fileSystem.clearDir(at('game'));
  fileSystem.writeToFile(at('game', 'index.html'), page);
  expect(fileSystem.fileExists(at('game', 'index.html'))).toBe(true);
  fileSystem.copyFile(at('picture.png'), at('game', 'assets', 'picture.png'));
  // A copy whose source doesn't exist is logged and listed in `skipped.missing`, so `applyChanges`
  // below still resolves.
  fileSystem.copyFile(at('gone.png'), at('game', 'assets', 'gone.png'));
  expect(asked).toEqual([]);
  expect(existsSync(at('game'))).toBe(false);

  await files.applyChanges();
  expect(readFileSync(at('game', 'index.html'), 'utf8')).toBe('template, filled');
  expect(readFileSync(at('game', 'assets', 'picture.png'), 'utf8')).toBe('picture');
});

it('finds missing sources while the previous export is still intact', async () => {
  writeFileSync(at('index.html'), 'previous');
  writeFileSync(at('picture.png'), 'picture');
  const files = new LocalFileSystem({ holdChanges: true });
  const fileSystem = files.makeAbstractFileSystem();
  fileSystem.writeToFile(at('index.html'), 'new');
  fileSystem.copyFile(at('picture.png'), at('assets', 'picture.png'));
  // This source isn't on the disk yet, but the copy above has made it known, so it doesn't count
  // as missing.
  fileSystem.copyFile(at('assets', 'picture.png'), at('icon.png'));
  fileSystem.copyFile(at('gone.png'), at('assets', 'gone.png'));
  // This goes to the disk, which would otherwise flush the changes.
  expect(fileSystem.fileExists(at('picture.png'))).toBe(true);
  expect(fileSystem.fileExists(at('gone.png'))).toBe(false);
  // Both questions concern the same folder. The first one reads its listing, and the second is
  // answered from that.
  expect(asked).toHaveLength(1);
  expect(await files.findMissingSources()).toEqual([at('gone.png')]);
  expect(readFileSync(at('index.html'), 'utf8')).toBe('previous');
});

it('reports what could not be written', async () => {
  writeFileSync(at('file'), '');
  const files = new LocalFileSystem();
  // The parent is a file and not a folder, so the write fails with something other than a missing
  // source, and the error is kept for `applyChanges` to throw.
  files.makeAbstractFileSystem().writeToFile(at('file', 'game.js'), 'code');
  await expect(files.applyChanges()).rejects.toThrow('ENOTDIR');
  // The first call has taken both the changes and the failure, so nothing is left to send or to
  // throw.
  await files.applyChanges();
});

it('never copies or writes over a resource of the project', async () => {
  for (const name of ['mine.png', 'other.png']) writeFileSync(at(name), name);
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.setProjectFile(at('game.json'));
  const resource = new vn.ImageResource();
  resource.setName('Mine');
  // Relative to the folder of the project file, so `prepareResources` resolves it to
  // `at('mine.png')`.
  resource.setFile('mine.png');
  project.getResourcesManager().addResource(resource);
  const files = new LocalFileSystem();
  await files.prepareResources(project);
  const fileSystem = files.makeAbstractFileSystem();
  fileSystem.copyFile(at('other.png'), at('mine.png'));
  fileSystem.writeToFile(at('mine.png'), 'generated');
  await files.applyChanges();
  // One entry is from the copy and one from the write. Both calls return true without queueing a
  // change.
  expect(files.skipped.ofProject).toEqual([at('mine.png'), at('mine.png')]);
  expect(readFileSync(at('mine.png'), 'utf8')).toBe('mine.png');
});

it('keeps the temporary files of an export that still runs', async () => {
  const [first, second] = [new LocalFileSystem(), new LocalFileSystem()];
  // Mocked on the prototype, so that both exports share one temporary folder. The counter in the
  // folder names, which all instances share, has to keep them apart.
  vi.spyOn(LocalFileSystem.prototype, 'getTemporaryFolder').mockReturnValue(folder);
  const page = join(first.makeEmptyTemporaryFolder('Game'), 'index.html');
  first.makeAbstractFileSystem().writeToFile(page, 'first');
  await first.applyChanges();
  second.makeEmptyTemporaryFolder('Game');
  await second.applyChanges();
  expect(readFileSync(page, 'utf8')).toBe('first');
});

it('leaves URLs where they are, or notes what to download', () => {
  const url = 'https://host.example/a%20hero.png';
  const staying = new LocalFileSystem().makeAbstractFileSystem();
  expect(staying.fileNameFrom(url)).toBe(url);
  expect(staying.copyFile(url, at('a.png'))).toBe(true);

  const files = new LocalFileSystem({ shouldDownload: (file) => file === url });
  const downloading = files.makeAbstractFileSystem();
  expect(downloading.fileNameFrom(url)).toBe('a hero.png');
  downloading.copyFile(url, at('assets', 'a.png'));
  // The source is itself still to be downloaded, so its URL is noted for the second destination
  // instead of a copy that would find no file.
  downloading.copyFile(at('assets', 'a.png'), at('assets', 'b.png'));
  expect(downloading.copyFile(url, url)).toBe(false);
  expect(files.getAllUrlFilesIn(folder)).toEqual([
    { url, filePath: at('assets', 'a.png') },
    { url, filePath: at('assets', 'b.png') },
  ]);
  expect(downloading.makeAbsolute('a.png', 'https://host.example/game')).toBe(
    'https://host.example/game/a.png',
  );
  expect(downloading.makeRelative(at('assets', 'a.png'), folder)).toBe('assets/a.png');
});

it('asks only the main process for the textures of a 3D model on the web, and for none that is refused', async () => {
  const request = vi.fn();
  vi.stubGlobal('fetch', request);
  const json = JSON.stringify({
    asset: { version: '2.0' },
    images: [{ uri: 'skin.png' }, { uri: 'gone.png' }],
  });
  // The five 32-bit numbers take 20 bytes, hence the total of 20 plus the length of the JSON.
  const header = Uint32Array.of(0x46546c67, 2, 20 + json.length, json.length, 0x4e4f534a);
  // Answers each accepted request with the same model, even the one for `skin.png`: for a texture,
  // only the success of the download counts.
  download.mockImplementation(async (_channel: string, url: string, file: string) => {
    if (/refused|gone/.test(url)) throw new Error('Refused');
    writeFileSync(file, Buffer.concat([Buffer.from(header.buffer), Buffer.from(json)]));
  });
  const urls = ['host', 'refused'].map((host) => `https://${host}.example/kit/hero.glb`);
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: urls.map((file) => ({ kind: 'model3D', name: file, file })) } });
  const files = new LocalFileSystem({ shouldDownload: () => true });
  await files.prepareResources(project);
  const { getCompanionFiles } = files.makeAbstractFileSystem();
  // The first model names two textures, but the download of `gone.png` fails and drops that name.
  // The second model can't be downloaded itself, so it has none.
  expect(urls.map((url) => getCompanionFiles?.(url))).toEqual([['skin.png'], []]);
  expect(request).not.toHaveBeenCalled();
});

it('sends a text again only if it has changed, or is no longer there', async () => {
  // Each `write` makes a new `LocalFileSystem`, so this map is all that carries over from one
  // export to the next.
  const writtenTexts = new Map<string, string>();
  const apply = vi.spyOn(localModules.fs.promises, 'apply' as never);
  const [game, data] = [at('game'), at('game', 'data.js')];
  const write = async (content: string) => {
    apply.mockClear();
    const files = new LocalFileSystem({ writtenTexts });
    const fileSystem = files.makeAbstractFileSystem();
    fileSystem.clearDir(game);
    fileSystem.writeToFile(data, content);
    await files.applyChanges();
    expect(readFileSync(data, 'utf8')).toBe(content);
    // One entry per call of `apply`, with the type of its last operation: that is the text, as
    // clearing the folder comes first.
    return (apply.mock.calls as unknown as [FileOperation[]][]).map(
      ([operations]) => operations.at(-1)?.type,
    );
  };
  expect(await write('first')).toEqual(['write']);
  expect(await write('first')).toEqual(['keep']);
  expect(await write('second')).toEqual(['write']);
  rmSync(data);
  // The 'keep' is reported as failed because the file is gone, so a second call sends the whole
  // text.
  expect(await write('second')).toEqual(['keep', 'write']);
  writeFileSync(data, 'of somebody else');
  expect(await write('second')).toEqual(['keep', 'write']);
  // After a rejected call nobody knows what is on the disk, so the map is cleared and the same
  // text is sent in full next time.
  apply.mockRejectedValueOnce(new Error('The connection was lost.') as never);
  await expect(write('lost')).rejects.toThrow('connection');
  expect(await write('lost')).toEqual(['write']);
  expect(await write('second')).toEqual(['write']);
  // Whoever asks for a file of the disk has the pending ones written first.
  const fileSystem = new LocalFileSystem({ writtenTexts }).makeAbstractFileSystem();
  fileSystem.writeToFile(data, 'third');
  // An unknown file in an unlisted folder makes `ask` flush the pending write, which also notes
  // 'third' in the map. Without that note, the map would still say 'second', and the last export
  // would send a mere 'keep'.
  fileSystem.fileExists(at('other.js'));
  expect(await write('second')).toEqual(['write']);
});
