/*
 * Clicks the entries of the context menu of a resource and checks what they do to the project or
 * ask of the system. Files and links are real ones in temporary folders, while the calls that
 * would open a file or show it in its folder are only recorded. Entries are found by their labels.
 */
import { mkdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { i18n } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { getLocalResourceActions } from './getLocalResourceActions';

const system = vi.hoisted(() => ({ openPath: vi.fn(async () => ''), showItemInFolder: vi.fn() }));
vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  const modules: Record<string, unknown> = { ...localModules, system: { promises: system } };
  return { isDesktop: true, optionalRequire: (name: string) => modules[name] ?? null };
});
vi.stubGlobal('vn', createCoreLibrary());

it('finds the files that no resource has but not those of the project, and drops resources whose file is gone', async () => {
  const folder = makeFolder();
  mkdirSync(join(folder, 'art'));
  // Each has a part: a file in use, an unused one with an extension in capitals, a kind that isn't
  // scanned for, the project itself and a JSON file that is merely beside it.
  for (const file of ['art/hero.png', 'art/Coin.PNG', 'music.ogg', 'game.json', 'enemies.json'])
    writeFileSync(join(folder, file), '');
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.setProjectFile(join(folder, 'game.json'));
  for (const file of ['art/hero.png', 'gone.png', 'https://a.example/sky.png']) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  const menu = getLocalResourceActions({
    project,
    resource: project.getResourcesManager().getResource('art/hero.png'),
    fileMetadata: { fileIdentifier: project.getProjectFile() },
    i18n,
    informUser() {},
  });
  const find = (label: string, items = menu) => items.find((item) => item.label === label)!;

  // One after the other, because each scan adds to the list of resources that is compared below.
  for (const kind of ['Image', 'Json'])
    await find(kind, find('Scan in the project folder for...').submenu).click!();
  await find('Remove resources with invalid path').click!();
  const names = project.getResourcesManager().resources.map((resource) => resource.getName());
  // gone.png has no file and is dropped, the web address stays, and game.json was never added.
  // What the scans found follows in the order of the scans.
  expect(names).toEqual(['art/hero.png', 'https://a.example/sky.png', 'art/Coin.PNG', 'enemies.json']);
  rmSync(folder, { recursive: true });
});

it.each([
  ['Hero.PNG', 'openPath'],
  ['run.bat', 'showItemInFolder'],
  ['link.png', 'showItemInFolder'],
] as const)('"Open file" starts no program that a project brings: %s', async (file, call) => {
  // The recorded calls are shared by the rows, so those of the former row have to go.
  vi.clearAllMocks();
  const folder = makeFolder();
  for (const name of ['Hero.PNG', 'run.bat']) writeFileSync(join(folder, name), '');
  // Its own name looks like an image, but it leads to the batch file, so a check of the name alone
  // would open it.
  symlinkSync(join(folder, 'run.bat'), join(folder, 'link.png'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: [{ kind: 'image', name: 'hero.png', file }] } });
  project.setProjectFile(join(folder, 'game.json'));
  const menu = getLocalResourceActions({
    project,
    resource: project.getResourcesManager().getResource('hero.png'),
    fileMetadata: { fileIdentifier: project.getProjectFile() },
    i18n,
    informUser() {},
  });

  await menu.find((item) => item.label === 'Open file')!.click!();
  const calls = Object.entries(system).flatMap(([name, { mock }]) =>
    mock.calls.map(([path]) => [name, path]),
  );
  // Exactly one call is allowed, with the path that the resource names and not the target of the
  // link.
  expect(calls).toEqual([[call, join(folder, file)]]);
  rmSync(folder, { recursive: true });
});
