import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { makeFolder } from '@editor/app-desktop/testing/localModules';
import { CancelableFiles } from '@editor/project/edits/cancelableFiles';
import { expect, it, onTestFinished, vi } from 'vitest';
import { overwriteFiles } from './overwriteFiles';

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
  const draw = (drawing: string) =>
    overwriteFiles(project, ['hero', 'new'], dialog, async () => {
      hero.setMetadata('');
      writeFileSync(path, drawing);
    });
  await draw('new');
  const drawing = draw('newest');
  if (isApplied) {
    await drawing;
    dialog.keep();
  }
  // Storing a file can take longer than the user.
  await vi.waitUntil(() => readFileSync(path, 'utf8') === 'newest');
  hero.setName('Hero');
  await dialog.restore();
  expect([readFileSync(path, 'utf8'), hero.getMetadata(), hero.getName()]).toEqual([
    content,
    metadata,
    'Hero',
  ]);
});
