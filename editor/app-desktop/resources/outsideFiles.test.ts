// @vitest-environment happy-dom
import { mkdirSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { noteOpenWork } from '@editor/mainframe/project/closeProject';
import { loadFromSerializedProject } from '@editor/mainframe/project/loadProject';
import { makeProvider, makeTestFrame } from '@editor/mainframe/project/testing/makeTestFrame';
import {
  confirmOutsideFiles,
  findUnconfirmedOutsideFiles,
  rememberPickedFiles,
} from '@editor/resources/outsideFiles';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { copyResourcesToLocalProject } from './copyResourcesToLocalProject';

vi.mock('@foundation/optionalRequire', async () => {
  // The import is inside the factory because vi.mock is moved above the imports of the file, where
  // an imported name could not be used yet.
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.stubGlobal('vn', createCoreLibrary());

let home: string;
let project: Project;
/**
 * The tests compare resource names, which are the keys of the files object below and say how each
 * path leads out of the folder, or that it doesn't.
 */
const findNames = async () =>
  (await findUnconfirmedOutsideFiles(project)).map(({ resourceName }) => resourceName);

// The project lives in home/game, so whatever lies directly in home is outside of it. Each test
// gets a new folder and a new project, since confirmations are tied to the project file.
beforeEach(() => {
  home = makeFolder();
  mkdirSync(join(home, 'game'));
  for (const file of ['secret', 'picked.png', 'game/own.png']) writeFileSync(join(home, file), file);
  // Both links have a path inside the project folder but lead out of it. A check that only
  // compares path text would miss them.
  symlinkSync(join(home, 'secret'), join(home, 'game/link.png'));
  symlinkSync(home, join(home, 'game/linked'), 'junction');
  const files = {
    own: 'own.png',
    picked: '../picked.png',
    absolute: join(home, 'secret'),
    up: '../secret',
    link: 'link.png',
    behindLink: 'linked/secret',
    folder: '..',
    missing: '../missing.png',
  };
  const resources = Object.entries(files).map(([name, file]) => ({ kind: 'image', name, file }));
  project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources } });
  project.setProjectFile(join(home, 'game/game.json'));
});
afterEach(() => {
  vi.restoreAllMocks();
  // The link game/linked points back to home. Removal deletes the link itself and doesn't follow
  // it, so this doesn't go round in circles.
  rmSync(home, { recursive: true });
});

it('asks about outside files that the user did not pick, until they are confirmed for this project', async () => {
  await rememberPickedFiles(project, [join(home, 'picked.png')]);
  expect(await confirmOutsideFiles(project, async () => false)).toBe(false);
  // Four of the eight are left: own is inside, picked was remembered, folder is no file, and
  // missing doesn't exist.
  expect(await findNames()).toEqual(['absolute', 'up', 'link', 'behindLink']);
  await confirmOutsideFiles(project, async () => true);
  expect(await findNames()).toEqual([]);
  project.setProjectFile(join(home, 'game/other.json'));
  // Another project file in the same folder starts afresh: the four from above are back, and
  // picked joins them as the fifth.
  expect(await findNames()).toHaveLength(5);
});

it('takes no file of the working folder for one of a project that is stored elsewhere', async () => {
  const cloud = makeProvider('Cloud', {});
  const { frame } = makeTestFrame([cloud]);
  // The path is relative and names a file that exists in the working folder of the test run. A
  // project in the cloud has no local folder, so the file must count as an outside one.
  const resources = [{ kind: 'image', name: 'outside', file: 'package.json' }];
  const element = new vn.SerializerElement({ resources: { resources } });
  const place = { storageProvider: cloud, fileMetadata: { fileIdentifier: 'cloud-id', gameId: 'game' } };
  project = (await loadFromSerializedProject(frame, element, place, noteOpenWork(frame)))!;
  expect(await findNames()).toEqual(['outside']);
});

it('does not make them files of the project by saving it elsewhere', async () => {
  await rememberPickedFiles(project, [join(home, 'picked.png')]);
  const fileIdentifier = join(home, 'copy/game.json');
  await copyResourcesToLocalProject({ project, newFileMetadata: { fileIdentifier } });
  project.setProjectFile(fileIdentifier);
  // Only the project's own file and the picked one are copied. The other four stay behind and
  // still need a confirmation under the new project file.
  expect(readdirSync(join(home, 'copy')).sort()).toEqual(['own.png', 'picked.png']);
  expect(await findNames()).toEqual(['absolute', 'up', 'link', 'behindLink']);
});

it('asks nothing in a command-line run: it logs them, and leaves them out of the game', async () => {
  vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The callback would agree, yet the result is false: in a command-line run its answer doesn't
  // count.
  expect(await confirmOutsideFiles(project, async () => true)).toBe(false);

  const files = new LocalFileSystem();
  await files.prepareResources(project);
  const fileSystem = files.makeAbstractFileSystem();
  vn.ProjectResourcesCopier.copyAllResourcesTo(project, fileSystem, join(home, 'out'), false, false, false);
  await files.applyChanges();
  // Nothing was remembered as picked in this test, so picked.png is left out as well.
  expect(readdirSync(join(home, 'out'))).toEqual(['own.png']);
  expect(warn).toHaveBeenCalledWith(expect.stringContaining(join(home, 'secret')));
});
