// @vitest-environment happy-dom
import { mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { GameFolder } from '@core/export/GameFolder';
import { createCoreLibrary } from '@core/initialize';
import { copyResourcesToLocalProject } from '@editor/app-desktop/resources/copyResourcesToLocalProject';
import { makeFolder } from '@editor/app-desktop/testing/localModules';
import { BrowserFileSystem } from '@editor/export/browser/BrowserFileSystem';
import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { beforeEach, expect, it, vi } from 'vitest';
import { copyAllToProjectFolder } from './localResourceFiles';
import {
  embedCompanionFiles,
  findModelCompanionFiles,
  writeModelCompanionFiles,
} from './modelCompanionFiles';

// vi.mock runs before the file's imports, so the factory imports what it needs by itself. Writes
// through the channel land on the real disk, and names that aren't in the table give null.
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('@editor/app-desktop/testing/localModules');
  const { writeFile } = await import('node:fs/promises');
  const channels = { invoke: (_name: string, bytes: Uint8Array, path: string) => writeFile(path, bytes) };
  const modules = { ...localModules, channels };
  return { optionalRequire: (name: keyof typeof modules) => modules[name] ?? null };
});
vi.stubGlobal('vn', createCoreLibrary());

let folder: string;
// Vitest runs the returned function after the test, so no test sees the files of another.
beforeEach(() => {
  folder = makeFolder();
  return () => rmSync(folder, { recursive: true });
});

function write(path: string, content: string | Buffer): string {
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), content);
  return join(folder, path);
}

/**
 * The five numbers are the 12 bytes that open a .glb and the 8 that open its JSON chunk, hence 20
 * + json.length. That counts characters, so the URIs must be ASCII. With 70,000 spaces before
 * them, the images lie beyond the first 65,536 bytes, and readCompanionNames has to read a second
 * time.
 */
function writeModel(path: string, ...uris: string[]): string {
  // Longer than what is read at first.
  const json = JSON.stringify({
    asset: { version: '2.0' },
    extras: ' '.repeat(70_000),
    images: uris.map((uri) => ({ uri })),
  });
  const header = new Uint32Array([0x46546c67, 2, 20 + json.length, json.length, 0x4e4f534a]);
  return write(path, Buffer.concat([Buffer.from(header.buffer), Buffer.from(json)]));
}

/**
 * Writing game.json also creates the project's folder, which copyAllToProjectFolder lists. The
 * file serves as the name of its resource too.
 */
function makeProject(...files: string[]) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: files.map((file) => ({ kind: 'model3D', name: file, file })) } });
  project.setProjectFile(write('project/game.json', '{}'));
  return project;
}

it('finds the textures beside a model, and nothing else of the computer', async () => {
  const secret = write('private/photo.png', '');
  for (const name of ['Textures/color map.png', 'keys.txt']) write(`kit/${name}`, '');
  // The link makes link/photo.png exist below kit, with an accepted extension and no step up, so
  // that it takes isReallyInside to leave it out.
  symlinkSync(dirname(secret), join(folder, 'kit/link'));
  // Different rules are met here: steps up, plain and percent-encoded, an absolute path, a link
  // that leads out, an extension that isn't accepted although the file exists, and a missing file.
  const refused = [
    '../private/photo.png',
    '%2e%2e/private/photo.png',
    secret,
    'link/photo.png',
    'keys.txt',
    'gone.png',
  ];
  const model = writeModel('kit/hero.glb', 'Textures/color%20map.png', 'data:image/png;base64,', ...refused);
  expect(await findModelCompanionFiles(model)).toEqual(['Textures/color map.png']);
  // Four bytes are too few for a description. The result must be an empty list, not a rejection.
  expect(await findModelCompanionFiles(write('kit/damaged.glb', 'glTF'))).toEqual([]);
});

it('stores the textures of a model from a pack beside it, and overwrites nothing', async () => {
  const kept = write('project/assets/mine.png', 'mine');
  writeModel('project/assets/hero.glb', 'Textures/map.png', 'mine.png', '../../outside.png');
  const read = vi.fn(async (file: string) => new Blob([file]));
  await writeModelCompanionFiles(makeProject(), 'assets/hero.glb', read);
  // One call means that mine.png, which exists, and the path with steps up were passed over before
  // their content was asked for.
  expect(read.mock.calls).toEqual([['Textures/map.png']]);
  expect(readFileSync(join(kept, '../Textures/map.png'), 'utf8')).toBe('Textures/map.png');
});

it('imports, exports and saves elsewhere the models of two kits, each with its own texture of the same name', async () => {
  const sources = ['city', 'farm'].map((kit) => {
    write(`${kit}/Textures/map.png`, kit);
    return writeModel(`${kit}/house.glb`, 'Textures/map.png');
  });
  // Both models are called house.glb and have a texture beside them, so they need folders of their
  // own in the project.
  const copies = await copyAllToProjectFolder(makeProject(), sources);
  const textures = (paths: string[]) =>
    paths.map((path) => readFileSync(join(path, '../Textures/map.png'), 'utf8'));
  // A model that can't be copied keeps its original path, and the right texture lies there as
  // well. Without this line, the next one would pass even if nothing had been copied.
  expect(copies.every((path) => path.startsWith(join(folder, 'project')))).toBe(true);
  expect(textures(copies)).toEqual(['city', 'farm']);

  const files = new LocalFileSystem();
  await files.prepareResources(makeProject(...copies));
  const fileSystem = files.makeAbstractFileSystem();
  const game = new GameFolder(fileSystem, join(folder, 'game'));
  // Both models ask for the same name in the game. The returned paths are relative to the game's
  // folder, and they must differ for both textures to survive.
  const exported = copies.map((path) =>
    game.addWithCompanions(path, 'house.glb', fileSystem.getCompanionFiles!(path)),
  );
  await files.applyChanges();
  expect(textures(exported.map((path) => join(folder, 'game', path)))).toEqual(['city', 'farm']);

  // This texture is in the target folder before the project is saved there, where a model stored
  // as house/house.glb would put its own. It has to keep its content.
  const others = write('copy/house/Textures/map.png', 'mine');
  const project = makeProject(...copies);
  const newFileMetadata = { fileIdentifier: join(folder, 'copy/game.json') };
  await copyResourcesToLocalProject({ project, newFileMetadata });
  const saved = project.getResourcesManager().resources.map((resource) => resource.getFile());
  expect(textures(saved.map((path) => join(folder, 'copy', path)))).toEqual(['city', 'farm']);
  expect(readFileSync(others, 'utf8')).toBe('mine');
});

it('exports the textures beside a model on the web, but for those that are not there', async () => {
  const model = readFileSync(
    writeModel('hero.glb', 'Textures/color%20map.png', 'gone.png', '../../other.png'),
  );
  // Whatever is neither the model nor gone.png answers 200. So ../../other.png would count as
  // found if its path weren't refused before the request.
  vi.stubGlobal('fetch', async (url: string) =>
    url.includes('hero')
      ? new Response(model)
      : new Response(null, { status: url.includes('gone') ? 404 : 200 }),
  );
  // The query must neither hide the .glb extension, which is looked for in the pathname, nor end
  // up in the URLs of the textures.
  const url = 'https://host.example/kit/hero.glb?version=2';
  const files = new BrowserFileSystem({ textFiles: [] });
  await files.prepareResources(makeProject(url));
  const fileSystem = files.makeAbstractFileSystem();
  const game = new GameFolder(fileSystem, '/game');
  game.addWithCompanions(url, 'hero.glb', fileSystem.getCompanionFiles!(url));
  // The path in the game has the decoded name with its space, while the URL to download from is
  // encoded again.
  expect(files.getAllUrlFilesIn('/game')).toEqual([
    {
      filePath: '/game/assets/models/Textures/color map.png',
      url: 'https://host.example/kit/Textures/color%20map.png',
    },
    { filePath: '/game/assets/models/hero.glb', url },
  ]);
});

it('puts its textures and buffers into a model that goes alone', async () => {
  // Buffer 0 has no URI: it is the binary chunk of the model itself. View 1 skips the two dots of
  // points.bin, so its offset has to move along when that buffer is merged into the chunk.
  const json = JSON.stringify({
    asset: { version: '2.0' },
    buffers: [{ byteLength: 5 }, { uri: 'points.bin', byteLength: 6 }],
    bufferViews: [
      { buffer: 0, byteLength: 5 },
      { buffer: 1, byteOffset: 2, byteLength: 4 },
    ],
    images: [{ uri: 'Textures/a%20map.JPG' }, { uri: 'gone.png' }, { bufferView: 0 }],
  });
  const text = json.padEnd(Math.ceil(json.length / 4) * 4);
  // 28 is the opening 12 bytes plus two chunk headers of 8. The last 8 are the binary data:
  // "shape" and three zeros that fill it up to a multiple of 4.
  const header = [0x46546c67, 2, 28 + text.length + 8, text.length, 0x4e4f534a];
  const model = new Blob([Uint32Array.from(header), text, Uint32Array.of(8, 0x004e4942), 'shape\0\0\0']);
  const files = new Map([
    ['points.bin', '..grid'],
    ['Textures/a map.JPG', 'color'],
  ]);
  const read = async (file: string) => (files.has(file) ? new Blob([files.get(file)!]) : null);
  const bytes = Buffer.from(await (await embedCompanionFiles(model, read)).arrayBuffer());

  // The length of the JSON chunk is at byte 12 and its text begins at 20, so this is where the
  // binary chunk's header starts.
  const start = 20 + bytes.readUInt32LE(12);
  const { images, buffers, bufferViews } = JSON.parse(bytes.toString('utf8', 20, start));
  expect([bytes.readUInt32LE(8), start % 4, bytes.readUInt32LE(start)]).toEqual([
    bytes.length,
    0,
    buffers[0].byteLength,
  ]);
  // The data follows the 8 bytes of the chunk's header. The buffer's index is kept to show that
  // all views now point to buffer 0.
  const contents = bufferViews.map((view: { buffer: number; byteOffset?: number; byteLength: number }) => {
    const offset = start + 8 + (view.byteOffset ?? 0);
    return [view.buffer, bytes.toString('utf8', offset, offset + view.byteLength)];
  });
  expect(contents).toEqual([
    [0, 'shape'],
    [0, 'grid'],
    [0, 'color'],
  ]);
  // The color texture gets a new view after the two former ones, with a type derived from .JPG.
  // The image that can't be read keeps its URI.
  expect(images).toEqual([{ bufferView: 2, mimeType: 'image/jpeg' }, { uri: 'gone.png' }, { bufferView: 0 }]);
});
