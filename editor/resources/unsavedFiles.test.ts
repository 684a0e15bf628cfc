import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { localModules, makeFolder } from '@editor/app-desktop/testing/localModules';
import { waitForProjectUses, whileUsingProject } from '@editor/project/projectUses';
import { beforeEach, expect, it, vi } from 'vitest';
import { choosePathUntilSave, keepNewFiles, saveWithNewFiles, settleNewFiles } from './unsavedFiles';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('@editor/app-desktop/testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
const dialog = vi.hoisted(() => ({ mayRestoreFiles: false }));
vi.mock('@editor/project/edits/cancelableFiles', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  areFilesOverwritten: () => dialog.mayRestoreFiles,
}));
vi.stubGlobal('vn', createCoreLibrary());

let folder: string;
let project: Project;
const at = (name: string) => join(folder, name);
const write = (name: string, content: string) => writeFileSync(at(name), content);
/** The files by their names, and which one the resource has. */
const look = () => ({
  ...Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(at(name), 'utf8')])),
  resource: project.getResourcesManager().getResource('hero').getFile(),
});
const fail = () => Promise.reject(new Error('The disk is full.'));

beforeEach(async () => {
  folder = makeFolder();
  project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: [{ kind: 'image', name: 'hero', file: 'hero.png' }] } });
  project.setProjectFile(at('game.json'));
  write('hero.png', 'old');
  const newPath = await choosePathUntilSave(project, at('hero.png'), () => at('hero2.png'));
  write('hero2.png', 'drawn');
  project.getResourcesManager().getResource('hero').setFile('hero2.png');
  // Until the save, it can be drawn over.
  expect(await choosePathUntilSave(project, newPath, () => at('hero3.png'))).toBe(at('hero2.png'));
  return () => {
    dialog.mayRestoreFiles = false;
    vi.restoreAllMocks();
    rmSync(folder, { recursive: true });
  };
});

it('has all files of the last save at any time, and takes the name of the former one after a save', async () => {
  const unsaved = look();
  await expect(saveWithNewFiles(project, fail)).rejects.toThrow('full');
  expect(look()).toEqual(unsaved);
  const saves: unknown[] = [];
  await saveWithNewFiles(project, async () => void saves.push(look()));
  expect(saves).toEqual([unsaved, { 'hero.png': 'drawn', 'hero2.png': 'drawn', resource: 'hero.png' }]);
  await expect.poll(look).toEqual({ 'hero.png': 'drawn', resource: 'hero.png' });
});

it('keeps the file that was saved when its new name is not', async () => {
  const save = vi.fn().mockImplementation(fail).mockResolvedValueOnce(undefined);
  await saveWithNewFiles(project, save);
  expect(save).toHaveBeenCalledTimes(2);
  expect(look()).toEqual({ 'hero.png': 'drawn', 'hero2.png': 'drawn', resource: 'hero.png' });
});

it.each<[string, () => unknown]>([
  ['another program has changed the former file', () => write('hero.png', 'theirs')],
  ['a copy of the project has the former file', () => write('copy.json', '{"file": "hero.png"}')],
  ['a copy of the project has the new file', () => write('copy.json', '{"file": "hero2.png"}')],
  [
    'another resource has the former file',
    () => {
      const other = new vn.ImageResource();
      other.setName('other');
      other.setFile('./hero.png');
      project.getResourcesManager().addResource(other);
      other.delete();
    },
  ],
  ['the former file is gone', () => rmSync(at('hero.png'))],
  ['the project file was also saved alone', () => keepNewFiles(project)],
  ['Cancel in an open dialog may put back a file', () => Object.assign(dialog, { mayRestoreFiles: true })],
])('keeps both files when %s', async (_, change) => {
  change();
  const former = look();
  const save = vi.fn();
  await saveWithNewFiles(project, save);
  expect(save).toHaveBeenCalledTimes(1);
  expect(look()).toEqual(former);
  // Now it belongs to a save, too.
  expect(await choosePathUntilSave(project, at('hero2.png'), () => at('hero3.png'))).toBe(at('hero3.png'));
});

it('draws no more over what a copy of the project refers to', async () => {
  settleNewFiles(project);
  expect(await choosePathUntilSave(project, at('hero2.png'), () => at('hero3.png'))).toBe(at('hero3.png'));
});

/** What is removed after a save waits until nothing uses the project. */
async function waitForRemovals(): Promise<void> {
  await waitForProjectUses(project);
  await new Promise(setImmediate);
}

it.each(['blob:1', 'hero3.png'])(
  'keeps what was saved when its resource gets %s meanwhile, and another one has the former file',
  async (file) => {
    const remove = vi.spyOn(localModules.fs.promises, 'remove');
    const resources = [
      { kind: 'image', name: 'hero', file: 'hero2.png' },
      { kind: 'image', name: 'other', file: 'hero.png' },
    ];
    project.getResourcesManager().load({ resources });
    await saveWithNewFiles(project, async () =>
      project.getResourcesManager().getResource('hero').setFile(file),
    );
    await waitForRemovals();
    expect(remove).not.toHaveBeenCalled();
    expect(look()).toEqual({ 'hero.png': 'old', 'hero2.png': 'drawn', resource: file });
  },
);

it('keeps a drawing that has got the name of a file that is no longer used', async () => {
  const remove = vi.spyOn(localModules.fs.promises, 'remove');
  let endPreview = () => {};
  void whileUsingProject(project, new Promise<void>((resolve) => (endPreview = resolve)));
  await saveWithNewFiles(project, async () => {});
  write('hero2.png', 'drawn again');
  project.getResourcesManager().getResource('hero').setFile('hero2.png');
  endPreview();
  await waitForRemovals();
  expect(remove).not.toHaveBeenCalled();
});

it('removes the drawing of a canceled dialog', async () => {
  project.getResourcesManager().getResource('hero').setFile('hero.png');
  await saveWithNewFiles(project, async () => {});
  await expect.poll(look).toEqual({ 'hero.png': 'old', resource: 'hero.png' });
});
