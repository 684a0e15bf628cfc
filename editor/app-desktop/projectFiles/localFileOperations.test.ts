import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import type { SaveOptions } from '@editor/storage/StorageProvider';
import { i18n, msg } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { fetchLocalFile, localModules, makeFolder } from '../testing/localModules';
import { createLocalFileOperations } from './localFileOperations';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});
vi.stubGlobal('fetch', fetchLocalFile);
vi.stubGlobal('vn', createCoreLibrary());

const operations = createLocalFileOperations({
  setDialog() {},
  closeDialog() {},
  authenticatedUser: signedOutUser,
});
const options: SaveOptions = {
  useBackgroundSerializer: false,
  skipNewVersionWarning: false,
  canonicalEventSerialization: false,
};
const questions = { showAlert: vi.fn(async () => {}), showConfirmation: vi.fn(async () => true) };

let folder: string;
let file: string;
let project: Project;
const at = (...names: string[]): string => join(folder, ...names);
const open = async (path = file) => {
  const { content, onOpened } = await operations.onOpen!({ fileIdentifier: path });
  onOpened?.();
  return content;
};
const save = (path = file) =>
  operations.onSaveProject!(project, { fileIdentifier: path }, options, questions);

beforeEach(() => {
  folder = makeFolder();
  file = at('game.json');
  project = buildRichProject();
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  vi.clearAllMocks();
  rmSync(folder, { recursive: true });
});

describe('A project', () => {
  it.each([false, true])('round-trips, whether it is split (%s) or not', async (isSplit) => {
    project.setFolderProject(isSplit);
    const { wasSaved, fileMetadata } = await save();
    expect(wasSaved).toBe(true);
    expect(fileMetadata).toMatchObject({
      fileIdentifier: file,
      name: 'Lighthouse',
      gameId: project.getProjectUuid(),
    });
    expect(await open()).toEqual(JSON.parse(JSON.stringify(serializeToJSObject(project))));
    expect(readFileSync(file, 'utf8')).toMatch(/^\{\n {2}".*\}\n$/s);
    expect(existsSync(at('layouts', 'shore.json'))).toBe(isSplit);
  });

  it('leaves no partial file behind, and touches none of others', async () => {
    project.setFolderProject(true);
    mkdirSync(at('layouts'));
    writeFileSync(at('layouts', 'shore.json'), 'another game');
    const tooMany = Object.assign(new Error('There are too many open files.'), { code: 'EMFILE' });
    const readFolder = vi.spyOn(localModules.fs.promises, 'readFolder').mockRejectedValue(tooMany);
    await expect(save()).rejects.toThrow();
    readFolder.mockRestore();
    await save();
    expect(readFileSync(at('layouts', 'shore.json'), 'utf8')).toBe('another game');
    expect(readdirSync(at('layouts'))).toContain('shore2.json');

    project.removeLayout('Shore');
    await save();
    expect(readdirSync(at('layouts')).sort()).toEqual(['menu.json', 'shore.json']);
    project.setFolderProject(false);
    await save();
    expect(readdirSync(at('layouts'))).toEqual(['shore.json']);
  });

  it('can have scenes whose names make the same file name', async () => {
    project.setFolderProject(true);
    for (const name of ['Méadow!', 'MEADOW', 'Con']) project.insertNewLayout(name, 0);
    await save();
    expect(readdirSync(at('layouts')).sort()).toEqual([
      '_.json',
      'meadow.json',
      'meadow2.json',
      'menu.json',
      'shore.json',
    ]);
  });
});

it('keeps the names that another program gave its files, which only differ in case', async () => {
  project.setFolderProject(true);
  await save();
  renameSync(at('layouts', 'shore.json'), at('layouts', 'Shore.json'));
  writeFileSync(file, readFileSync(file, 'utf8').replace('/layouts/shore', '/layouts/Shore'));
  const content = await open();
  for (let round = 0; round < 2; round++) {
    await save();
    expect(readdirSync(at('layouts')).sort()).toEqual(['Shore.json', 'menu.json']);
    expect(await open()).toEqual(content);
  }
});

it('finds its files after an archive has spelled their names with separate accents', async () => {
  project.setFolderProject(true);
  project.insertNewLayout('바다', 0);
  await save();
  const content = await open();
  renameSync(at('layouts', '바다.json'), at('layouts', '바다.json'.normalize('NFD')));
  expect(await open()).toEqual(content);
  await save();
  expect(readdirSync(at('layouts'))).toHaveLength(3);

  const picture = 'Häuser/Café.png';
  const resources = { resources: [{ name: 'Café', kind: 'image', file: picture }] };
  writeFileSync(at('town.json'), JSON.stringify({ resources }));
  mkdirSync(at('Häuser'.normalize('NFD')));
  writeFileSync(at(picture.normalize('NFD')), '');
  expect(await open(at('town.json'))).toMatchObject({
    resources: { resources: [{ name: 'Café', file: picture.normalize('NFD') }] },
  });
});

describe('What was changed on disk by another program', () => {
  it.each([false, true])('is only replaced when the user wants it (%s)', async (isWanted) => {
    project.setFolderProject(true);
    await save();
    await open();
    writeFileSync(at('layouts', 'menu.json'), '{"name": "Changed elsewhere"}');
    // It was read again, but could not be opened.
    await operations.onOpen!({ fileIdentifier: file });
    questions.showConfirmation.mockResolvedValueOnce(isWanted);
    expect((await save()).wasSaved).toBe(isWanted);
    expect(readFileSync(at('layouts', 'menu.json'), 'utf8').includes('elsewhere')).toBe(!isWanted);
    if (isWanted) await save();
    expect(questions.showConfirmation).toHaveBeenCalledOnce();
  });

  it('is not asked about when the contents are the same', async () => {
    const getVersion = vi.spyOn(localModules.fs.promises, 'getVersion');
    await save();
    // No save waits for the digest, which ends with a second look at the version.
    const wasRead = (_result: unknown, index: number) => String(getVersion.mock.calls[index]) === file;
    await expect
      .poll(() => getVersion.mock.settledResults.filter(wasRead).map(({ type }) => type))
      .toEqual(['fulfilled', 'fulfilled']);
    utimesSync(at('game.json'), 1, 1);
    expect((await save()).wasSaved).toBe(true);
    expect(questions.showConfirmation).not.toHaveBeenCalled();
  });

  it('is told apart from a project whose folder was moved', async () => {
    await save();
    renameSync(folder, `${folder}-moved`);
    questions.showConfirmation.mockResolvedValueOnce(false);
    expect((await save()).wasSaved).toBe(false);
    expect(questions.showConfirmation).toHaveBeenCalledWith(
      expect.objectContaining({ title: msg('The project is no longer in its folder') }),
    );
    await expect(operations.onAutoSaveProject!(project, { fileIdentifier: file })).rejects.toThrow('gone');
    expect(existsSync(folder)).toBe(false);
    renameSync(`${folder}-moved`, folder);
    expect((await save()).wasSaved).toBe(true);
    expect(questions.showConfirmation).toHaveBeenCalledOnce();
  });
});

it('says which file of a split project is missing, and refuses files outside of its folder', async () => {
  project.setFolderProject(true);
  await save();
  rmSync(at('layouts', 'menu.json'));
  await expect(open()).rejects.toThrow(`${at('layouts', 'menu.json')} is a corrupted/malformed file.`);

  writeFileSync(at('secret.json'), '{}');
  mkdirSync(at('foreign'));
  const reference = { __REFERENCE_TO_SPLIT_OBJECT: true, referenceTo: '/../secret' };
  writeFileSync(at('foreign', 'game.json'), JSON.stringify({ layouts: [reference] }));
  await expect(open(at('foreign', 'game.json'))).rejects.toThrow('outside of its folder');
});

it.each(['/package', '/layouts/../package', '/layouts/link/package', '/layouts/linked', '/game'])(
  'reads no foreign file that a reference names, so that no save removes it: %s',
  async (referenceTo) => {
    writeFileSync(at('package.json'), '{}');
    mkdirSync(at('layouts'));
    symlinkSync(folder, at('layouts', 'link'), 'junction');
    symlinkSync(at('package.json'), at('layouts', 'linked.json'));
    writeFileSync(file, JSON.stringify({ layouts: [{ __REFERENCE_TO_SPLIT_OBJECT: true, referenceTo }] }));
    await expect(open()).rejects.toThrow('outside of its folder');
  },
);

it.each([false, true])(
  'finishes an old save over a newer file only when that is wanted (%s)',
  async (isWanted) => {
    writeFileSync(file, '{"isOld": false}');
    mkdirSync(at('game.json.saved'));
    writeFileSync(at('game.json.saved', '0'), '{"isOld": true}');
    writeFileSync(at('game.json.saved', 'plan.json'), '{"targets": ["game.json"], "removed": []}');
    const { content } = await operations.onOpen!({ fileIdentifier: file }, undefined, async () => isWanted);
    expect(content).toEqual({ isOld: isWanted });
  },
);

it('offers an autosave that is clearly newer, or any when the project is damaged', async () => {
  const { onAutoSaveProject, onRemoveAutoSave, getAutoSaveCreationDate, onGetAutoSave } = operations;
  const fileMetadata = { fileIdentifier: file };
  await save();
  expect(await getAutoSaveCreationDate!(fileMetadata, false)).toBeNull();
  await onAutoSaveProject!(project, fileMetadata);
  const autoSave = await onGetAutoSave!(fileMetadata);
  expect(await open(autoSave.fileIdentifier)).toMatchObject({ properties: { name: 'Lighthouse' } });

  const saved = statSync(file).mtimeMs / 1000;
  for (const [secondsLater, isNewer] of [
    [4, false],
    [6, true],
  ] as const) {
    utimesSync(autoSave.fileIdentifier, saved, saved + secondsLater);
    expect((await getAutoSaveCreationDate!(fileMetadata, true)) !== null).toBe(isNewer);
    expect(await getAutoSaveCreationDate!(fileMetadata, false)).not.toBeNull();
  }
  // Another process has written it since.
  await onRemoveAutoSave!(fileMetadata);
  expect(await getAutoSaveCreationDate!(fileMetadata, true)).not.toBeNull();
  await onAutoSaveProject!(project, fileMetadata);
  await onRemoveAutoSave!(fileMetadata);
  expect(await getAutoSaveCreationDate!(fileMetadata, false)).toBeNull();
});

it('takes no autosave for newer than a save that was cut short, or that can not be finished', async () => {
  const fileMetadata = { fileIdentifier: file };
  await save();
  await operations.onAutoSaveProject!(project, fileMetadata);
  utimesSync(file, 1, 1);
  const finishReplacing = vi.spyOn(localModules.fs.promises, 'finishReplacing');
  finishReplacing.mockRejectedValueOnce(new Error('The disk can only be read.'));
  expect(await operations.getAutoSaveCreationDate!(fileMetadata, true)).toBeNull();

  mkdirSync(`${file}.saved`);
  writeFileSync(join(`${file}.saved`, '0'), readFileSync(file));
  const plan = {
    targets: ['game.json'],
    removed: [],
    versions: { 'game.json': `1000-${statSync(file).size}` },
  };
  writeFileSync(join(`${file}.saved`, 'plan.json'), JSON.stringify(plan));
  expect(await operations.getAutoSaveCreationDate!(fileMetadata, true)).toBeNull();
  expect(existsSync(`${file}.saved`)).toBe(false);
});

it.each([false, true])(
  "saves to the project's own files after its autosave was opened, and asks if another program has changed them (%s)",
  async (isChanged) => {
    const fileMetadata = { fileIdentifier: file };
    project.setFolderProject(true);
    await save();
    if (isChanged) writeFileSync(at('layouts', 'menu.json'), '{"name": "Changed elsewhere"}');
    await operations.onAutoSaveProject!(project, fileMetadata);
    // As after a crash, with the folder renamed before the next start.
    renameSync(folder, `${folder}-moved`);
    folder += '-moved';
    fileMetadata.fileIdentifier = at('game.json');
    vi.resetModules();
    const { createLocalFileOperations } = await import('./localFileOperations');
    const { onOpen, onGetAutoSave, onSaveProject, ...others } = createLocalFileOperations({
      setDialog() {},
      closeDialog() {},
      authenticatedUser: signedOutUser,
    });
    // Whoever opens it is told at once.
    expect(await others.isAutoSaveMissingOtherSaves!(fileMetadata)).toBe(isChanged);
    (await onOpen!(await onGetAutoSave!(fileMetadata))).onOpened!();
    project.removeLayout('Shore');
    await onSaveProject!(project, fileMetadata, options, questions);
    expect(readdirSync(at('layouts'))).toEqual(['menu.json']);
    expect(questions.showConfirmation).toHaveBeenCalledTimes(isChanged ? 1 : 0);
  },
);

it('replaces no newer autosave in a command, where nobody could be asked about it', async () => {
  const autoSave = `${file}.autosave`;
  const writeAutoSave = () => operations.onAutoSaveProject!(project, { fileIdentifier: file });
  await save();
  writeFileSync(autoSave, '{}');
  utimesSync(file, 1, 1);
  vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
  onTestFinished(() => void vi.restoreAllMocks());
  await expect(writeAutoSave()).rejects.toThrow('nowhere else');
  expect(readFileSync(autoSave, 'utf8')).toBe('{}');
  rmSync(autoSave);
  await writeAutoSave();
  await writeAutoSave();
  // The window in which the user has the project open does so, too.
  utimesSync(autoSave, 1000, 1000);
  await expect(writeAutoSave()).rejects.toThrow('nowhere else');
});

it('does not create a project over another one', async () => {
  writeFileSync(file, 'another game');
  const onMoveResources = vi.fn();
  const saving = operations.onSaveProjectAs!(
    project,
    { fileIdentifier: file },
    { mustBeFree: true, onStartSaving() {}, onMoveResources },
  );
  const error = await saving.catch((error) => error);
  expect(i18n._(operations.getWriteErrorMessage!(error))).toContain('already a project');
  expect(onMoveResources).not.toHaveBeenCalled();
  expect(readFileSync(file, 'utf8')).toBe('another game');
});

it('keeps the location of a project that could not be saved elsewhere, and says what to do', async () => {
  project.setProjectFile(file);
  writeFileSync(at('no folder'), '');
  const saving = operations.onSaveProjectAs!(
    project,
    { fileIdentifier: at('no folder', 'game.json') },
    { onStartSaving() {}, onMoveResources: async () => {} },
  );
  await expect(saving).rejects.toThrow();
  expect(project.getProjectFile()).toBe(file);

  const describeFailure = (code: string) =>
    i18n._(operations.getWriteErrorMessage!(Object.assign(new Error(), { code })));
  expect(describeFailure('ENOSPC')).toContain('Free some space');
  expect(describeFailure('EACCES')).toContain('not allowed to write');
});

it('can be saved as one file, without the others, while its disk does not answer', async () => {
  project.setFolderProject(true);
  await save();
  const copy = at('copy', 'game.json');
  for (const name of ['getVersion', 'getDigest', 'readText'])
    vi.spyOn(localModules.fs.promises, name).mockReturnValue(new Promise(() => {}));
  expect(await operations.onSaveFileAlone!(project, { fileIdentifier: copy })).toMatchObject({
    fileIdentifier: copy,
  });
  vi.restoreAllMocks();
  expect(await open(copy)).toEqual(JSON.parse(JSON.stringify(serializeToJSObject(project))));
});

it('can be saved anywhere but in the folder that updates replace', async () => {
  const isSafe = (fileIdentifier: string) =>
    operations.canFileMetadataBeSafelySavedAs!({ fileIdentifier }, questions);
  expect(await isSafe('/program/games/game.json')).toBe(false);
  expect(questions.showAlert).toHaveBeenCalledOnce();
  expect([await isSafe(file), await isSafe('/program-games/game.json')]).toEqual([true, true]);
  expect(questions.showAlert).toHaveBeenCalledOnce();
});
