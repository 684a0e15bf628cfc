// @vitest-environment happy-dom
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { saveProjectAsWithStorageProvider } from '@editor/mainframe/project/saveProjectAs';
import { makeTestFrame, openFile } from '@editor/mainframe/project/testing/makeTestFrame';
import { edit } from '@editor/project/edits/edit';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { LocalResourceMover } from '../resources/resourceTransfers';
import { fetchLocalFile, makeFolder } from '../testing/localModules';
import { createLocalFileOperations } from './localFileOperations';

// Vitest hoists this call above the imports, so the factory loads localModules itself. A name that
// isn't among them gives null.
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.stubGlobal('fetch', fetchLocalFile);
vi.stubGlobal('vn', createCoreLibrary());

it('writes a copy that is complete, and brings what the user draws and adds meanwhile to the open project', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const home = makeFolder();
  const [from, to] = [join(home, 'game/game.json'), join(home, 'copy/game.json')];
  const write = (name: string, content: string) => writeFileSync(join(home, 'game', name), content);
  // Both folders have to exist before the writes below, as writeFileSync creates none.
  for (const file of [from, to]) mkdirSync(dirname(file));
  write('hero.png', 'hero');
  const hero = { kind: 'image', name: 'hero', file: 'hero.png' };
  write('game.json', JSON.stringify({ ...new vn.Project().save(), resources: { resources: [hero] } }));

  const disk = {
    internalName: localFileStorageProviderName,
    name: msg('Disk'),
    // The two functions after the spread replace those of the real operations: the save goes to
    // `to` without asking anyone.
    createOperations: (options: Parameters<typeof createLocalFileOperations>[0]) => ({
      ...createLocalFileOperations(options),
      canFileMetadataBeSafelySavedAs: async () => true,
      onChooseSaveProjectAsLocation: async () => ({
        saveAsLocation: { name: 'Copy', fileIdentifier: to },
        saveAsOptions: null,
      }),
    }),
  };
  const { frame } = makeTestFrame([disk]);
  const project = (await openFile(frame, { fileIdentifier: from }))!;
  const resources = project.getResourcesManager();
  let transfers = 0;
  // Does the real move, then plays a user who keeps working while the project is being saved: one
  // picture is overwritten in the old folder, and another is added there.
  frame.getServices().ensureResourcesAreMoved = async (transfer) => {
    await LocalResourceMover.moveAllProjectResources({ ...transfer, onProgress() {} });
    // The counter is 0 in the first call only. Later calls just move files, so the user's changes
    // happen once and the save can come to an end.
    if (transfers++ > 0) return;
    write('hero.png', 'drawn again');
    write('door.png', 'door');
    // The edit names the hero although its resource stays the same: only the content of its file
    // is new.
    edit({ kind: 'resources', place: { project }, resourceNames: ['hero'] }, () => {
      const door = new vn.ImageResource();
      door.setName('door');
      door.setFile('door.png');
      resources.addResource(door);
    });
  };
  await saveProjectAsWithStorageProvider(frame);

  const read = (file: string) => readFileSync(join(home, 'copy', file), 'utf8');
  const saved = JSON.parse(read('game.json'));
  // Compares the contents of the files, not their names. The saved project lists no door, and its
  // hero is the picture from before the redrawing.
  expect(saved.resources.resources.map(({ file }: { file: string }) => read(file))).toEqual(['hero']);
  // The open project is ahead of the saved one. Both of its files are read from the new folder, so
  // what was made during the save has to have followed it there.
  expect(resources.resources.map(({ file }) => read(file))).toEqual(['drawn again', 'door']);
  expect([project.getProjectFile(), project.getName()]).toEqual([to, 'Copy']);
  // The door is missing from the saved file, so the project still has to count as changed.
  expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  rmSync(home, { recursive: true });
});
