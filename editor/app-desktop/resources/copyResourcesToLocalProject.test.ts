// @vitest-environment happy-dom
import { mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { rememberPickedFiles } from '@editor/resources/outsideFiles';
import { expect, it, vi } from 'vitest';
import { makeFolder } from '../testing/localModules';
import { copyResourcesToLocalProject } from './copyResourcesToLocalProject';

// The copying code reaches the file system through optionalRequire, so this gives it modules that
// work on the temporary folders of the tests.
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
  // The last of these is never written to disk. Its resource shows what happens to a missing
  // source: it keeps its relative path.
  for (const file of ['assets/hero.png', 'assets/coin.png', 'assets/new/door.png', 'assets/missing.png']) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  mkdirSync(join(from, 'assets/new'));
  for (const name of ['hero', 'coin', 'new/door']) writeFileSync(join(from, 'assets', `${name}.png`), name);
  // Same name but other content, so the copy has to become hero2.png. The coin.png written further
  // down has the same content as its source, and there the name is kept.
  writeFileSync(join(to, 'assets/hero.png'), 'mine');
  // Nobody has confirmed this one, so it isn't copied.
  const theirs = new vn.ImageResource();
  theirs.setName('theirs');
  theirs.setFile(join(to, 'assets/hero.png'));
  project.getResourcesManager().addResource(theirs);
  writeFileSync(join(to, 'assets/coin.png'), 'coin');

  const newFileMetadata = { fileIdentifier: join(to, 'copy.json') };
  await copyResourcesToLocalProject({ project, newFileMetadata });
  // The former folder has a file of the name that the copy got.
  writeFileSync(join(from, 'assets/hero2.png'), 'another hero');
  // This run first puts the resource back from hero2.png to hero.png. Otherwise it would take
  // hero2.png from the former folder and copy 'another hero'.
  await copyResourcesToLocalProject({ project, newFileMetadata });
  // What was added to the project while it was copied follows, and changes nothing of the copy.
  const added = vn.ProjectHelper.createNewVNRTProject();
  added.setProjectFile(project.getProjectFile());
  // This project has no resources and an entry of its own in the record of copies, so the
  // expectations below still describe the first project.
  await copyResourcesToLocalProject({ project: added, newFileMetadata });
  expect(project.getResourcesManager().resources.map((resource) => resource.getFile())).toEqual([
    'assets/hero2.png',
    'assets/coin.png',
    'assets/new/door.png',
    'assets/missing.png',
    join(to, 'assets/hero.png'),
  ]);
  const read = (file: string) => readFileSync(join(to, file), 'utf8');
  // The file that was there before is still 'mine', and hero2.png holds the content of the former
  // hero.png even after the repeated run.
  expect(['hero', 'hero2', 'new/door'].map((name) => read(`assets/${name}.png`))).toEqual([
    'mine',
    'hero',
    'new/door',
  ]);
  for (const folder of [from, to]) rmSync(folder, { recursive: true });
});

it('copies the rest when a file fails, and starts again from the original files', async () => {
  const home = makeFolder();
  for (const folder of ['game/blocked', 'copy']) mkdirSync(join(home, folder), { recursive: true });
  for (const file of ['game/blocked/a.png', 'game/own.png', 'picked.png'])
    writeFileSync(join(home, file), file);
  const project = vn.ProjectHelper.createNewVNRTProject();
  // Nobody can enter it, whatever rights they have.
  symlinkSync('closed', join(home, 'game/closed'));
  // Four cases: a destination folder that can't be made, a plain copy, a picked file outside of
  // the project's folder, and a source that can't be read.
  const resources = ['blocked/a.png', 'own.png', '../picked.png', 'closed/b.png'].map((file) => ({
    kind: 'image',
    name: file,
    file,
  }));
  project.load({ resources: { resources } });
  project.setProjectFile(join(home, 'game/game.json'));
  await rememberPickedFiles(project, [join(home, 'picked.png')]);
  // Where a folder has to be.
  writeFileSync(join(home, 'copy/blocked'), '');

  const newFileMetadata = { fileIdentifier: join(home, 'copy/game.json') };
  const copy = async () => {
    const { erroredResources } = await copyResourcesToLocalProject({ project, newFileMetadata });
    const files = project.getResourcesManager().resources.map((resource) => resource.getFile());
    return [erroredResources.map(({ resourceName }) => resourceName), files];
  };
  // A resource whose copy failed names its original by the absolute path, which still leads to the
  // file when the project is stored in the other folder.
  const [blocked, closed] = ['blocked/a.png', 'closed/b.png'].map((file) => join(home, 'game', file));
  expect(await copy()).toEqual([
    ['blocked/a.png', 'closed/b.png'],
    [blocked, 'own.png', 'picked.png', closed],
  ]);
  // Removes both obstacles and one finished copy. The second run can only bring picked.png back if
  // it starts from ../picked.png again.
  for (const name of ['copy/blocked', 'copy/picked.png', 'game/closed']) rmSync(join(home, name));
  // The user has chosen another file meanwhile.
  writeFileSync(join(home, 'game/new.png'), 'new');
  project.getResourcesManager().getResource('own.png').setFile('new.png');
  // The resource own.png no longer names what the first run gave it, so the reset leaves the new
  // choice alone. The source of closed/b.png is gone by now, which counts as no error, and its
  // path is relative again.
  expect(await copy()).toEqual([[], ['blocked/a.png', 'new.png', 'picked.png', 'closed/b.png']]);
  expect(readFileSync(join(home, 'copy/picked.png'), 'utf8')).toBe('picked.png');
  rmSync(home, { recursive: true });
});
