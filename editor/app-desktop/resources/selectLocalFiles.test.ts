/*
 * Runs selectLocalFiles against real files in a temporary folder, with only the file dialog and
 * the confirmation replaced. The helper write lays out the files, and choose plays the user's
 * selection and adds the resulting resources to the project, as the real caller has to. The tests
 * then look at resource names, file contents and the mappings from the paths inside a file to the
 * resources that stand for them. Folder and project are shared variables that are made anew before
 * each test.
 */
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import type { ResourceSourceContext } from '@editor/resources/ResourceSource';
import {
  addResourcesToProject,
  removeUnusedResources,
  renameResource,
} from '@editor/resources/resourceEdits';
import { getResourceKindMetadata } from '@editor/resources/resourceKinds';
import { getEmbeddedResourcesMapping } from '@editor/resources/resourceMetadata';
import { makePathFunctions } from '@foundation/pathFunctions';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { localModules, makeFolder } from '../testing/localModules';
import { selectLocalFiles } from './selectLocalFiles';

vi.mock('@foundation/optionalRequire', async () => {
  // The same localModules object is imported at the top of the file, so changes that a test makes
  // to it reach the code under test.
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });
vi.stubGlobal('vn', createCoreLibrary());

let folder: string;
let project: Project;
beforeEach(() => {
  folder = makeFolder();
  write({ 'game/game.json': '{}' });
  project = new vn.Project();
  project.setProjectFile(join(folder, 'game/game.json'));
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Paths are relative to the temporary folder, not to the project, which is in its game subfolder.
 * Missing parent folders are made on the way.
 */
function write(files: Record<string, string>): void {
  for (const [file, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), content);
  }
}
const getResource = (name: string) => project.getResourcesManager().getResource(name);
/**
 * Reads through the path that the resource stores, so it also proves that this path leads to the
 * right file.
 */
const readResource = (name: string) =>
  readFileSync(join(folder, 'game', getResource(name).getFile()), 'utf8');

async function choose(
  kind: string,
  files: string[],
  resourcesImporationBehavior = 'import',
): Promise<string[]> {
  // Paths are joined as plain text, so that a changed folder keeps its leading slashes in what the
  // dialog returns.
  localModules.dialog.promises.showOpenDialog.mockResolvedValue(files.map((file) => `${folder}/${file}`));
  const context = {
    project,
    options: { multiSelection: true },
    resourcesImporationBehavior,
    getLastUsedPath() {},
    setLastUsedPath() {},
  } as unknown as ResourceSourceContext;
  // Returns the names given when the resources are added, which can differ from the file names.
  return addResourcesToProject(project, await selectLocalFiles(getResourceKindMetadata(kind)!, context));
}

it('copies outside files without replacing any, also those of the same name', async () => {
  // The folder game2 starts with the name of the project folder but is outside of it. Hero.png is
  // there to take the name hero.png on file systems that ignore letter case.
  write({
    'game/Hero.png': 'own',
    'game/art/sky.png': 'sky',
    'game2/hero.png': 'first',
    'other/hero.png': 'second',
  });
  const names = await choose('image', ['game2/hero.png', 'game/art/sky.png', 'other/hero.png']);
  // Hero.png blocks hero, so the first copy becomes hero2. That name is then given out, so the
  // second becomes hero3. The file that is already in the project keeps its path.
  expect(names).toEqual(['hero2.png', 'art/sky.png', 'hero3.png']);
  expect(names.map(readResource)).toEqual(['first', 'sky', 'second']);
});

it('only asks about outside files, and leaves them there when the user declines', async () => {
  const ask = vi.spyOn(EditorWindow, 'showConfirmDialog').mockReturnValue(false);
  write({ 'game/in.png': '', 'out.png': '' });
  expect(await choose('image', ['game/in.png'], 'ask')).toEqual(['in.png']);
  expect(ask).not.toHaveBeenCalled();
  // After a refusal the resource points out of the project folder, and no copy is made.
  expect(await choose('image', ['out.png'], 'ask')).toEqual(['../out.png']);
  expect(ask).toHaveBeenCalledOnce();
});

it('copies what is on another server without asking: projects may not name it', async () => {
  const { path } = localModules;
  // With one more slash in front, the Windows functions take the folder for a path on a server.
  // The modules are shared with the other tests, so the real path functions have to be put back at
  // the end.
  localModules.path = makePathFunctions('win32', '/');
  onTestFinished(() => void Object.assign(localModules, { path }));
  // Spies outlive their test in this file, so the calls counted by an earlier one have to be
  // cleared.
  const ask = vi.spyOn(EditorWindow, 'showConfirmDialog').mockClear();
  write({ 'hero.png': 'far away' });
  // For this system, it is the same folder.
  folder = `/${folder}`;
  expect((await choose('image', ['hero.png'], 'ask')).map(readResource)).toEqual(['far away']);
  expect(ask).not.toHaveBeenCalled();
});

it('reuses the resource of a file, but not one of that name with another kind or file', async () => {
  write({ 'game/map.json': '{}' });
  expect(await choose('json', ['game/map.json'])).toEqual(['map.json']);
  expect(await choose('json', ['game/map.json'])).toEqual(['map.json']);
  // The file is the same but the kind isn't, so a second resource is made. The number goes after
  // the whole name, extension included.
  expect(await choose('tilemap', ['game/map.json'])).toEqual(['map.json2']);
  // Now the json resource has another file, and the one that has this file is a tilemap. Neither
  // fits, so a third is made.
  getResource('map.json').setFile('elsewhere.json');
  expect(await choose('json', ['game/map.json'])).toEqual(['map.json3']);
});

it('brings the atlas of a skeleton and its pages, which follow renames and count as used', async () => {
  // The atlas has a name without the skeleton's "-pro", and starts with an empty line and Windows
  // line ends. All of this must not keep its page from being found.
  write({
    'game/page.png': 'own',
    'boy/boy-pro.json': '{}',
    'boy/boy.atlas': '\r\npage.png\r\nsize: 8,8\r\nhead\r\n',
    'boy/page.png': 'boy',
  });
  expect(await choose('spine', ['boy/boy-pro.json'])).toEqual(['boy-pro.json']);
  expect(getEmbeddedResourcesMapping(getResource('boy-pro.json'))).toEqual({ 'boy.atlas': 'boy.atlas' });
  // The project has its own page.png, so the copied page gets another name, and the atlas has to
  // be mapped to that one.
  expect(readResource('page2.png')).toBe('boy');

  // This is the only place where the project uses the skeleton. The atlas and its page count as
  // used only through it, which is why nothing is removed below.
  project.getPlatformSpecificAssets().set('desktop', 'icon-512', 'boy-pro.json');
  renameResource(project, getResource('page2.png'), 'Boy');
  expect(getEmbeddedResourcesMapping(getResource('boy.atlas'))).toEqual({ 'page.png': 'Boy' });
  expect(removeUnusedResources(project, ['image', 'atlas'])).toBe(0);
});

it('brings the images and tilesets of a Tiled map, and the pages of a font, if they are there', async () => {
  const tilesets = [
    { image: '../art/tiles.png', tiles: { 3: { image: '../art/tree.png' } } },
    { source: 'sets/town.tsj' },
    { image: 'gone.png' },
    { source: 'gone.json' },
  ];
  write({
    'game/maps/level.tmj': JSON.stringify({ layers: [], tilesets }),
    'game/maps/sets/town.tsj': JSON.stringify({ tilewidth: 16, image: 'town.png' }),
    'game/maps/sets/town.png': '',
    'game/art/tiles.png': '',
    'game/art/tree.png': '',
    'game/font.fnt': 'info face=A\npage id=0 file="gone.png"\npage id=1 file="art/tree.png"\n',
  });
  await choose('tilemap', ['game/maps/level.tmj']);
  await choose('bitmapFont', ['game/font.fnt']);
  const names = ['maps/level.tmj', 'maps/sets/town.tsj', 'font.fnt'];
  // Keys are the paths as written in the referring file, and they are resolved from that file's
  // folder: town.png in maps/sets/town.tsj is maps/sets/town.png. The missing files get no entry,
  // and both tree.png references share one resource.
  expect(names.map((name) => getEmbeddedResourcesMapping(getResource(name)))).toEqual([
    {
      '../art/tiles.png': 'art/tiles.png',
      '../art/tree.png': 'art/tree.png',
      'sets/town.tsj': 'maps/sets/town.tsj',
    },
    { 'town.png': 'maps/sets/town.png' },
    { 'art/tree.png': 'art/tree.png' },
  ]);
});

it('brings the images of an LDtk map, and no other file that it names', async () => {
  // The key file does exist, so it is left out for what it is and not for being absent. The null
  // path stands for a tileset without an image.
  const tilesets = [{ relPath: '../tiles.png' }, { relPath: null }, { relPath: '../secret.key' }];
  const levels = [{ bgRelPath: 'sky.png', externalRelPath: 'level.ldtkl' }];
  const map = JSON.stringify({ __header__: { app: 'LDtk' }, defs: { tilesets }, levels });
  write({
    'game/world.ldtk': map,
    // A map that refers to itself is read once.
    'game/level.ldtkl': map,
    'game/sky.png': '',
    'tiles.png': 'tiles',
    'secret.key': '',
  });
  await choose('tilemap', ['game/world.ldtk']);
  // The tiles lie outside the project, so they were copied into it, while the map still names them
  // by the old path. The mapping connects the two.
  expect(getEmbeddedResourcesMapping(getResource('world.ldtk'))).toEqual({
    '../tiles.png': 'tiles.png',
    'sky.png': 'sky.png',
    'level.ldtkl': 'level.ldtkl',
  });
  expect(readResource('tiles.png')).toBe('tiles');
});
