import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { copyResourcesToLocalProject } from './copyResourcesToLocalProject';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.stubGlobal('vn', createCoreLibrary());

it('leaves the images of another project that lives in the new folder', async () => {
  const [from, to] = [makeFolder(), makeFolder()];
  for (const folder of [from, to]) mkdirSync(join(folder, 'assets'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.setProjectFile(join(from, 'game.json'));
  for (const file of ['assets/hero.png', 'assets/coin.png', 'assets/new/door.png', 'assets/missing.png']) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  mkdirSync(join(from, 'assets/new'));
  for (const name of ['hero', 'coin', 'new/door']) writeFileSync(join(from, 'assets', `${name}.png`), name);
  writeFileSync(join(to, 'assets/hero.png'), 'mine');
  writeFileSync(join(to, 'assets/coin.png'), 'coin');

  await copyResourcesToLocalProject({
    project,
    newFileMetadata: { fileIdentifier: join(to, 'copy.json') },
  });
  expect(project.getResourcesManager().resources.map((resource) => resource.getFile())).toEqual([
    'assets/hero2.png',
    'assets/coin.png',
    'assets/new/door.png',
    'assets/missing.png',
  ]);
  const read = (file: string) => readFileSync(join(to, file), 'utf8');
  expect(['hero', 'hero2', 'new/door'].map((name) => read(`assets/${name}.png`))).toEqual([
    'mine',
    'hero',
    'new/door',
  ]);
  for (const folder of [from, to]) rmSync(folder, { recursive: true });
});
