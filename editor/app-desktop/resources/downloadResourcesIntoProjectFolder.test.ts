/*
 * Runs the download of project resources against real temporary folders, with only the network and
 * the channel to the main process replaced. The fake channel writes the address of a download as
 * the content of its file, so a test can tell from the content where a file came from. The cases
 * cover the choice of names, blobs, textures of 3D models, changes during the download and links
 * that lead out of the folder.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { saveWithNewFiles } from '@editor/resources/unsavedFiles';
import { beforeEach, expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { downloadResourcesIntoProjectFolder } from './downloadResourcesIntoProjectFolder';

/**
 * Has to be hoisted, because vi.mock is moved above the imports and its factory uses this object.
 */
const channels = vi.hoisted(() => ({ invoke: vi.fn(), sendSync: () => 'http://127.0.0.1:1/templates/' }));
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  const modules = { ...localModules, channels };
  return { isDesktop: true, optionalRequire: (name: keyof typeof modules) => modules[name] ?? null };
});
vi.stubGlobal('vn', createCoreLibrary());

let folder: string;
beforeEach(() => {
  folder = makeFolder();
  // Addresses with "missing" fail. Other downloads get their own address as content, while the
  // remaining channels write the bytes that they are given, as happens with the content of blobs.
  channels.invoke.mockImplementation(async (channel: string, source: string | Uint8Array, file: string) => {
    if (String(source).includes('missing')) throw new Error('Not found');
    writeFileSync(file, channel === 'local-file-download' ? String(source) : (source as Uint8Array));
  });
  // Vitest runs the function that beforeEach returns after each test, so the folder goes away even
  // when an expectation fails.
  return () => rmSync(folder, { recursive: true });
});

it('brings each remote file into the project, under a name that is free and stays inside', async () => {
  mkdirSync(join(folder, 'assets'));
  writeFileSync(join(folder, 'assets', 'hero.png'), 'already there');
  vi.stubGlobal('fetch', async () => new Response('drawn'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  // The first two need no download and must stay as they are. The other six are transferred: two
  // that want the same name, one with encoded slashes, one that fails and two blobs.
  const files = {
    local: 'pictures/local.png',
    written: 'data:image/png;base64,AAAA',
    first: 'https://host.example/a/hero.png?token=1',
    second: 'https://host.example/b/hero.png',
    escaping: 'https://host.example/..%2F..%2Fgame.json',
    missing: 'https://host.example/missing.png',
    drawing: 'blob:http://kelvaro.localhost/1',
    'sketch.png': 'blob:http://kelvaro.localhost/2',
  };
  for (const [name, file] of Object.entries(files)) {
    const resource = new vn.ImageResource();
    resource.setName(name);
    resource.setFile(file);
    // The project's own file isn't the one it is downloaded for, so the path in the metadata is
    // ignored and the name comes from the resource and the extension. "drawing" becomes
    // drawing.png, while sketch.png doesn't get a second extension.
    if (file.startsWith('blob:'))
      resource.setMetadata('{"extension": ".png", "localFilePath": "/etc/passwd"}');
    project.getResourcesManager().addResource(resource);
  }
  const onProgress = vi.fn();
  const { erroredResources } = await downloadResourcesIntoProjectFolder({
    project,
    onProgress,
    fileMetadata: { fileIdentifier: join(folder, 'game.json') },
  });

  const getFile = (name: string) => project.getResourcesManager().getResource(name).getFile();
  // hero.png is on disk, so the first gets hero2.png; that name is then taken before its file
  // exists, and the second gets hero3.png. The encoded slashes are never decoded, which leaves a
  // single file name inside assets.
  expect(Object.fromEntries(Object.keys(files).map((name) => [name, getFile(name)]))).toEqual({
    local: files.local,
    written: files.written,
    first: 'assets/hero2.png',
    second: 'assets/hero3.png',
    escaping: 'assets/..%2F..%2Fgame.json',
    missing: files.missing,
    drawing: 'assets/drawing.png',
    'sketch.png': 'assets/sketch.png',
  });
  expect(readFileSync(join(folder, getFile('drawing')), 'utf8')).toBe('drawn');
  expect(erroredResources.map(({ resourceName }) => resourceName)).toEqual(['missing']);
  // The count starts at 0, so the last of six transfers reports 5. The one that failed is counted
  // as well.
  expect(onProgress).toHaveBeenLastCalledWith(5, 6);
});

it('brings the textures beside a 3D model on the web, without replacing others', async () => {
  mkdirSync(join(folder, 'assets', 'Textures'), { recursive: true });
  writeFileSync(join(folder, 'assets', 'Textures', 'color map.png'), 'of another model');
  // The first name is encoded in the model but has a space on disk. The last can't be downloaded,
  // which costs a warning and not the model.
  const uris = ['Textures/color%20map.png', '../../private.png', 'missing.png'];
  const json = JSON.stringify({ asset: { version: '2.0' }, images: uris.map((uri) => ({ uri })) });
  channels.invoke.mockImplementation(async (_channel: string, source: string, file: string) => {
    if (source.includes('missing')) throw new Error('Not found');
    // A minimal binary glTF: five 32-bit numbers, which are the 20 bytes added to the length, and
    // then the JSON that lists the images.
    const header = Buffer.from(
      Uint32Array.of(0x46546c67, 2, 20 + json.length, json.length, 0x4e4f534a).buffer,
    );
    writeFileSync(file, source.endsWith('.glb') ? Buffer.concat([header, Buffer.from(json)]) : source);
  });
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = 'https://host.example/kit/hero.glb';
  project.load({ resources: { resources: [{ kind: 'model3D', name: 'hero', file }] } });
  await downloadResourcesIntoProjectFolder({
    project,
    onProgress() {},
    fileMetadata: { fileIdentifier: join(folder, 'game.json') },
  });
  // The model first lands in assets and moves into a folder named after it, so its textures can
  // keep their relative paths without touching assets/Textures.
  expect(project.getResourcesManager().getResource('hero').getFile()).toBe('assets/hero/hero.glb');
  expect(readdirSync(join(folder, 'assets'), { recursive: true }).sort()).toEqual([
    'Textures',
    'Textures/color map.png',
    'hero',
    'hero/Textures',
    'hero/Textures/color map.png',
    'hero/hero.glb',
  ]);
  expect(readFileSync(join(folder, 'assets/hero/Textures/color map.png'), 'utf8')).toBe(
    'https://host.example/kit/Textures/color%20map.png',
  );
});

// The first row stores the project under the path it already has, so the blob may take over its
// former file. In the second the paths differ, and icon.png counts as a file of somebody else.
it.each([
  ['replaces the former file in its own folder with the next save', 'game.json', 'drawn'],
  ['leaves what is there in a folder that it is copied to', 'former.json', 'there'],
])('%s', async (_, formerName, expected) => {
  mkdirSync(join(folder, 'assets'));
  const icon = join(folder, 'assets', 'icon.png');
  writeFileSync(icon, 'there');
  vi.stubGlobal('fetch', async () => new Response('drawn'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.setProjectFile(join(folder, formerName));
  const metadata = '{"localFilePath":"./assets/icon.png"}';
  project.load({ resources: { resources: [{ kind: 'image', name: 'icon.png', file: 'blob:1', metadata }] } });
  await downloadResourcesIntoProjectFolder({
    project,
    onProgress() {},
    fileMetadata: { fileIdentifier: join(folder, 'game.json') },
  });
  // Even where the file is to be replaced, it stays untouched until the project is saved.
  expect(readFileSync(icon, 'utf8')).toBe('there');
  await saveWithNewFiles(project, async () => {});
  expect(readFileSync(icon, 'utf8')).toBe(expected);
  const file = project.getResourcesManager().getResource('icon.png').getFile();
  // In both rows the resource ends up with the new content, under the former name or under another
  // one.
  expect(readFileSync(join(folder, file), 'utf8')).toBe('drawn');
});

it('follows resources that are renamed or removed while they wait', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  // Ten more than are downloaded at once, so the last ones have to wait for a free place.
  const resources = Array.from({ length: 60 }, (_, index) => ({
    kind: 'image',
    name: `picture${index}`,
    file: `https://host.example/${index}.png`,
  }));
  project.load({ resources: { resources } });
  const container = project.getResourcesManager();
  const downloading = downloadResourcesIntoProjectFolder({
    project,
    onProgress() {},
    fileMetadata: { fileIdentifier: join(folder, 'game.json') },
  });
  // The list of resources was made before the first await of the call, so it contains both of
  // these when they change.
  container.getResource('picture58').setName('renamed');
  container.removeResource('picture59');
  expect((await downloading).erroredResources).toEqual([]);
  expect(container.getResource('renamed').getFile()).toBe('assets/58.png');
});

it('writes nothing through a link that leads out of the project', async () => {
  for (const name of ['game', 'autostart']) mkdirSync(join(folder, name));
  // On Windows a junction can be made without special rights; other systems ignore this argument.
  symlinkSync(join(folder, 'autostart'), join(folder, 'game', 'assets'), 'junction');
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    resources: { resources: [{ kind: 'json', name: 'run', file: 'https://host.example/run.desktop' }] },
  });
  const { erroredResources } = await downloadResourcesIntoProjectFolder({
    project,
    onProgress() {},
    fileMetadata: { fileIdentifier: join(folder, 'game', 'game.json') },
  });
  // The check of the real path comes before any folder or file is made, so the resource fails and
  // the folder behind the link stays empty.
  expect([erroredResources.length, readdirSync(join(folder, 'autostart'))]).toEqual([1, []]);
});
