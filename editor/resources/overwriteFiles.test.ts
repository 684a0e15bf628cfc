/*
 * Checks on real files in a temporary folder what becomes of drawings when their dialog is
 * canceled or applied. Drawings go through overwriteFiles, which registers with the dialog how to
 * undo them, and dialog.restore() then plays the part of Cancel. One test overwrites the file of
 * an existing resource twice, the other adds new resources. Files of discarded resources stay on
 * the disk until the project is saved.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { makeFolder } from '@editor/app-desktop/testing/localModules';
import { CancelableFiles } from '@editor/project/edits/cancelableFiles';
import { expect, it, onTestFinished, vi } from 'vitest';
import { overwriteFiles } from './overwriteFiles';
import { addResourcesToProject } from './resourceEdits';
import { createNewResource } from './resourceKinds';
import { saveWithNewFiles } from './unsavedFiles';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('@editor/app-desktop/testing/localModules');
  const channels = {
    invoke: async (_: string, bytes: Uint8Array, path: string) => writeFileSync(path, bytes),
  };
  const modules = { ...localModules, channels };
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof modules) => modules[name] ?? null,
  };
});
vi.stubGlobal('vn', createCoreLibrary());

// After the title, a row has whether the dialog is applied, then the content and the metadata
// expected at the end.
it.each([
  ['puts overwritten files back', false, 'old', 'layers'],
  ['keeps them after Apply', true, 'newest', ''],
])('%s', async (_, isApplied, content, metadata) => {
  const folder = makeFolder();
  onTestFinished(() => rmSync(folder, { recursive: true }));
  mkdirSync(join(folder, 'assets'));
  const path = join(folder, 'assets/hero.png');
  writeFileSync(path, 'old');
  const project = vn.ProjectHelper.createNewVNRTProject();
  const record = { kind: 'image', name: 'hero', file: 'assets/hero.png', metadata: 'layers' };
  project.load({ resources: { resources: [record] } });
  project.setProjectFile(join(folder, 'game.json'));
  const hero = project.getResourcesManager().getResource('hero');

  const dialog = new CancelableFiles(null, () => {});
  // No resource is called "new", so nothing is remembered for it. As "hero" was there before the
  // drawing, canceling doesn't discard it.
  const draw = (drawing: string) =>
    overwriteFiles(
      project,
      ['hero', 'new'],
      dialog,
      async () => {
        hero.setMetadata('');
        writeFileSync(path, drawing);
      },
      () => ['hero'],
    );
  // The second drawing remembers "new" and empty metadata. Canceling must still end at "old" and
  // "layers", the state before the first.
  await draw('new');
  const drawing = draw('newest');
  if (isApplied) {
    await drawing;
    dialog.keep();
  }
  // Storing a file can take longer than the user.
  await vi.waitUntil(() => readFileSync(path, 'utf8') === 'newest');
  // A name given in the meantime must outlast the restored record, which still says "hero".
  hero.setName('Hero');
  await dialog.restore();
  expect([readFileSync(path, 'utf8'), hero.getMetadata(), hero.getName()]).toEqual([
    content,
    metadata,
    'Hero',
  ]);
});

it('discards new drawings with their dialog, but for those that are used elsewhere', async () => {
  const folder = makeFolder();
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.setProjectFile(join(folder, 'game.json'));
  const resources = project.getResourcesManager();
  const dialog = new CancelableFiles(null, () => {});
  const draw = async () => {
    const drawings = ['used.png', 'unused.png'].map((name) => {
      const resource = createNewResource('image')!;
      resource.setName(name);
      resource.setFile(name);
      writeFileSync(join(folder, name), 'drawn');
      return resource;
    });
    return addResourcesToProject(project, drawings);
  };
  await overwriteFiles(project, [], dialog, draw, (names) => names);
  // Use as a platform's icon is enough to keep a new resource when the dialog is canceled.
  project.getPlatformSpecificAssets().set('desktop', 'icon-512', 'used.png');
  await dialog.restore();
  expect(resources.resources.map(({ name }) => name)).toEqual(['used.png']);
  await saveWithNewFiles(project, async () => {});
  // The removal may end after the save does, hence the polling. game.json isn't listed because the
  // save function here writes nothing.
  await expect.poll(() => readdirSync(folder)).toEqual(['used.png']);
});
