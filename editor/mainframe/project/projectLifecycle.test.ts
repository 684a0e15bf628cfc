// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { edit } from '@editor/project/edits/edit';
import { openDrafts } from '@editor/project/edits/internal/drafts';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { pageFilesTooLargeForCloud } from '@editor/project/pageFiles';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { serializeToJSObject, serializeToJSON } from '@editor/project/serialization/serialization';
import { serializeChanges } from '@editor/project/serialization/serializeChanges';
import { externalEditorStore } from '@editor/resources/externalEditors/externalEditorStore';
import type { FileMetadata, SaveResult, StorageProviderOperations } from '@editor/storage/StorageProvider';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
  localFileStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { setEditorStateForProject } from '@editor/workbench/projectEditorState';
import { i18n } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { renderHook } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { makeAiHost } from '../agents/makeAiHost';
import { makeEditorHost } from '../agents/makeEditorHost';
import { getCurrentTab } from '../EditorTabsState';
import { openLayout } from '../navigation/openProjectItems';
import { fetchNewlyAddedResources } from '../providers/ResourceManagementProvider';
import type { OpenedVersion } from '../state/MainFrameState';
import { openDialog } from '../state/openDialog';
import { framePreferences } from '../state/preferences';
import { askToCloseProject, closeProject, noteOpenWork } from './closeProject';
import {
  type OpenProjectOptions,
  openFromFileMetadataWithStorageProvider,
  openWithStorageProvider,
  reloadProject,
} from './openProject';
import { reportProjectName } from './renameProject';
import { autoSaveProject, saveProject } from './saveProject';
import { saveProjectAsWithStorageProvider } from './saveProjectAs';
import { makeProvider, makeTestFrame, openFile } from './testing/makeTestFrame';
import { getProjectTrust } from './trustedProjects';

const shownBoxes = vi.hoisted((): string[] => []);
vi.mock('@foundation/messageBoxes', () => ({
  showErrorBox: ({ errorId }: { errorId: string }) => shownBoxes.push(errorId),
}));

let lighthouse: object;

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
  const project = buildRichProject();
  project.setProjectUuid('game');
  setProjectGame(project, { gameId: 'published', apiUrl: 'https://platform.example' });
  lighthouse = serializeToJSObject(project) as object;
});
beforeEach(() => {
  shownBoxes.length = 0;
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

const file = (fileIdentifier: string): FileMetadata => ({ fileIdentifier, gameId: 'game' });
const damaged = () => {
  throw new Error('damaged');
};

describe('Opening a project', () => {
  const files: Record<string, () => object> = {
    manual: () => lighthouse,
    'manual.autosave': () => ({ ...lighthouse, firstLayout: 'Shore' }),
    damaged,
    'damaged.autosave': () => lighthouse,
    extension: () => ({ eventsFunctions: [] }),
    picture: () => ({ width: 3 }),
  };
  const withAutoSaves = (newer: string[]): StorageProviderOperations => ({
    onOpen: async ({ fileIdentifier }) => ({ content: files[fileIdentifier]!() }),
    onGetAutoSave: async ({ fileIdentifier }) => file(`${fileIdentifier}.autosave`),
    getAutoSaveCreationDate: async ({ fileIdentifier }, onlyIfNewer) =>
      fileIdentifier in files && (!onlyIfNewer || newer.includes(fileIdentifier)) ? 1 : null,
  });

  it.each([
    ['what was saved, when that is wanted', 'manual', ['manual'], [false], 'Menu'],
    ['a newer autosave, when that is wanted', 'manual', ['manual'], [true], 'Shore'],
    ['without a question when no autosave is newer', 'manual', [], [], 'Menu'],
    ['the autosave of a damaged file', 'damaged', [], [true], 'Menu'],
  ])('takes %s', async (_, name, newer, answers, firstLayout) => {
    const test = makeTestFrame([makeProvider('Disk', withAutoSaves(newer))]);
    test.answers.push(...answers);
    const project = await openFile(test.frame, file(name));
    expect(project?.getFirstLayout()).toBe(firstLayout);
    expect(test.asked).toHaveLength(answers.length);
    expect(test.frame.store.getState()).toMatchObject({
      loader: null,
      // Saving never writes over the autosave instead of the project.
      currentFileMetadata: { fileIdentifier: name },
    });
    // Nor is it lost without a question.
    expect(test.frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(answers[0] ?? false);
    // The next autosave would replace the one that was left.
    const notice = test.frame.store.getState().snackMessage?.message.id;
    expect(notice?.includes('auto-saved version was not opened') ?? false).toBe(answers[0] === false);
  });

  it('says at once when an autosave lacks what others have saved, unless that can not be told', async () => {
    const isAutoSaveMissingOtherSaves = vi.fn(async () => true).mockImplementationOnce(async () => damaged());
    const operations = { ...withAutoSaves(['manual']), isAutoSaveMissingOtherSaves };
    const test = makeTestFrame([makeProvider('Disk', operations)]);
    for (let opening = 0; opening < 2; opening++) await openFile(test.frame, file('manual'));
    expect(test.asked).toEqual([
      'This project has an auto-saved version',
      'The auto-saved version lacks changes',
    ]);
  });

  it('leaves the open project as it is when another one is damaged', async () => {
    const other = makeProvider('Other', { onOpen: async () => damaged() });
    const test = makeTestFrame([makeProvider('Disk', withAutoSaves([])), other]);
    const project = await openFile(test.frame, file('manual'));
    test.edit();
    test.answers.push(1);
    await openWithStorageProvider(test.frame, other, file('x'));
    expect(test.asked).toEqual(['Save the changes before closing?', 'Unable to open the project']);
    expect(test.frame.store.getState()).toMatchObject({ currentProject: project, loader: null });
    expect(test.frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
    expect(test.getCurrentProviderName()).toBe('Disk');
  });

  it('says truly whether the copy that opens has all changes, and shows it in the same tabs', async () => {
    const content = { ...lighthouse, properties: { name: 'Copy', projectUuid: 'copy' } };
    const disk = makeProvider('Disk', {
      onOpen: async ({ fileIdentifier }) => ({ content: fileIdentifier === 'copy' ? content : lighthouse }),
    });
    const test = makeTestFrame([disk]);
    const { frame } = test;
    await openFile(frame, file('manual'));
    openLayout(frame, 'Shore');
    test.edit();
    const copiedWork = noteOpenWork(frame);
    test.edit();
    // Closed without an answer, the question keeps the project open.
    await openFile(frame, file('copy'), { copiedWork });
    // Nor does a copy have what came after a save.
    const beforeSave = { ...noteOpenWork(frame), fileMetadata: file('manual') };
    await openFile(frame, file('copy'), { copiedWork: beforeSave });
    test.answers.push(1);
    await openFile(frame, file('copy'), { copiedWork: noteOpenWork(frame) });
    expect(test.asked).toEqual([
      'Save the changes before closing?',
      'Save the changes before closing?',
      'Save the changes in the former version, too?',
    ]);
    const { editors } = frame.store.getState().editorTabs.panes.center;
    expect(editors.map(({ projectItemName }) => projectItemName)).toContain('Shore');
  });

  it.each([
    ['the scene of the only tab is gone', [{ editorKind: 'layout', projectItemName: 'Gone' }]],
    ['the only tab was that of a test', [{ editorKind: 'gameplay-test', projectItemName: 'Jump' }]],
  ])('shows the first scene when %s', async (_, editors) => {
    const { frame } = makeTestFrame([makeProvider('Disk', withAutoSaves([]))]);
    const editorTabs = { currentTab: 1, editors };
    setEditorStateForProject(frame.getServices().preferences, 'game', { editorTabs });
    await openFile(frame, file('manual'));
    const shown = getCurrentTab(frame.store.getState().editorTabs, 'center');
    expect(shown).toMatchObject({ kind: 'layout', projectItemName: 'Menu' });
  });

  it('tells items apart that a merge of two versions has given the same name', async () => {
    const { layouts = [] } = lighthouse as { layouts?: { name: string }[] };
    const content = { ...lighthouse, layouts: [...layouts, { name: 'Shore' }, { name: 'Shore' }] };
    const { frame } = makeTestFrame([makeProvider('Disk', { onOpen: async () => ({ content }) })]);
    const project = await openFile(frame, file('merged'));
    expect(project?.layouts.map((scene) => scene.getName())).toEqual(['Menu', 'Shore', 'Shore2', 'Shore3']);
  });

  it('replaces only what the user has agreed to leave', async () => {
    let whileReading: () => unknown = () => {};
    const slow = makeProvider('Slow', {
      onOpen: async () => {
        await whileReading();
        return { content: lighthouse };
      },
    });
    const onSaveProject = async () => ({ wasSaved: true, fileMetadata: file('manual') });
    const test = makeTestFrame([makeProvider('Disk', { ...withAutoSaves([]), onSaveProject }), slow]);
    const open = () => openWithStorageProvider(test.frame, slow, file('next'));
    const project = await openFile(test.frame, file('manual'));

    // A tool, or the user in another window, goes on with it.
    whileReading = test.edit;
    expect(await open()).toBeUndefined();
    expect(test.asked.splice(0)).toEqual(['Save the changes before closing?']);
    // As many changes as before, but others.
    test.answers.push(1);
    whileReading = async () => {
      await saveProject(test.frame);
      test.edit();
    };
    expect(await open()).toBeUndefined();
    expect(test.asked.splice(0)).toHaveLength(2);
    // Nobody is asked twice about the same changes.
    test.answers.push(1);
    whileReading = () => expect(test.getCurrentProviderName()).toBe('Disk');
    expect(test.frame.store.getState().currentProject).toBe(project);
    expect(await open()).toBeTruthy();
    expect(test.getCurrentProviderName()).toBe('Slow');
    expect(test.asked).toHaveLength(1);

    const work = noteOpenWork(test.frame);
    const latest = await openFile(test.frame, file('manual'));
    expect(await closeProject(test.frame, work)).toBe(false);
    expect(test.frame.store.getState().currentProject).toBe(latest);
  });

  it('reopens a file as it was saved last', async () => {
    let content = lighthouse;
    let whileReading = async () => {};
    const disk = makeProvider('Disk', {
      async onOpen() {
        const read = content;
        await whileReading();
        return { content: read };
      },
      async onSaveProject(project) {
        content = serializeToJSObject(project) as object;
        return { wasSaved: true, fileMetadata: file('manual') };
      },
    });
    const test = makeTestFrame([disk]);
    const project = (await openFile(test.frame, file('manual')))!;
    whileReading = async () => {
      whileReading = async () => {};
      project.setFirstLayout('Shore');
      test.edit();
    };
    test.answers.push(0);
    expect((await openFile(test.frame, file('manual')))?.getFirstLayout()).toBe('Shore');
    expect(test.asked).toEqual(['Save the changes before closing?']);
  });

  it.each<[string, OpenProjectOptions]>([
    ['before it is read', {}],
    ['while it is read', { askToLeave: noteOpenWork }],
  ])('asks about what is drawn in an external editor that is open %s', async (_, options) => {
    const test = makeTestFrame([makeProvider('Disk', withAutoSaves([]))]);
    const project = await openFile(test.frame, file('manual'));
    externalEditorStore.update({ isOpen: true });
    onTestFinished(() => externalEditorStore.update({ isOpen: false }));
    const opening = openFile(test.frame, file('manual.autosave'), options);
    await new Promise((resolve) => setTimeout(resolve, 200));
    expect(test.frame.store.getState()).toMatchObject({ currentProject: project, loader: null });
    test.edit();
    externalEditorStore.update({ isOpen: false });
    // The field that has opened it now shows the drawing.
    await Promise.resolve().then(test.edit);
    test.answers.push(1);
    expect(await opening).toBeTruthy();
    expect(test.asked).toEqual(['Save the changes before closing?']);
  });

  it('declares no extension before those of the former project are gone', async () => {
    const { frame } = makeTestFrame([makeProvider('Disk', withAutoSaves([]))]);
    const { extensions } = frame.getServices();
    await openFile(frame, file('manual'));
    let finishLoad = () => {};
    const load = new Promise<void>((resolve) => {
      finishLoad = resolve;
    });
    vi.spyOn(extensions, 'ensureLoadFinished').mockReturnValue(load);
    const unload = vi.spyOn(extensions, 'unloadProjectEventsFunctionsExtensions');
    const closing = askToCloseProject(frame);
    const declare = vi.spyOn(extensions, 'loadProjectEventsFunctionsExtensions');
    const opening = openFile(frame, file('manual'));
    setTimeout(finishLoad, 200);
    await Promise.all([closing, opening]);
    expect(unload.mock.invocationCallOrder.at(-1)).toBeLessThan(declare.mock.invocationCallOrder[0]!);
  });

  it('can be cancelled while it loads, and asks nothing after that', async () => {
    let fail = (_: Error) => {};
    const onOpen = () => new Promise<never>((_, reject) => (fail = reject));
    const { frame, asked } = makeTestFrame([makeProvider('Disk', { ...withAutoSaves([]), onOpen })]);
    const opening = openFile(frame, file('manual'));
    await expect.poll(() => frame.store.getState().loader?.onCancel).toBeTruthy();
    frame.store.getState().loader!.onCancel!();
    expect(await opening).toBeUndefined();
    fail(new Error('The connection was lost.'));
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect([asked, frame.store.getState().loader]).toEqual([[], null]);
  });

  it('opens the first of two, in its own place', async () => {
    const other = makeProvider('Other', withAutoSaves([]));
    const { frame, getCurrentProviderName } = makeTestFrame([makeProvider('Disk', withAutoSaves([])), other]);
    const opened = [
      openWithStorageProvider(frame, other, file('manual')),
      openFile(frame, file('damaged.autosave')),
    ];
    expect((await Promise.all(opened)).map(Boolean)).toEqual([true, false]);
    expect(getCurrentProviderName()).toBe('Other');
  });

  it.each([
    ['extension', 'extension-opened-as-project-error'],
    ['picture', 'malformed-project-error'],
  ])('refuses a file that is not a project: %s', async (name, errorId) => {
    const test = makeTestFrame([makeProvider('Disk', withAutoSaves([]))]);
    await openFile(test.frame, file(name));
    expect(shownBoxes).toEqual([errorId]);
    expect(test.frame.store.getState()).toMatchObject({ currentProject: null, loader: null });
  });

  it.each<[() => object, RegExp]>([
    [() => ({ ...lighthouse, layouts: [{ name: [1] }] }), /game.json: layouts\[0\].name: should be a text/],
    [
      () => {
        throw new Error('menu.json is malformed.', { cause: new SyntaxError('Unexpected end (line 3)') });
      },
      /menu.json is malformed. Unexpected end \(line 3\)/,
    ],
    [
      () => {
        throw new TypeError('Failed to fetch');
      },
      /The service could not be reached/,
    ],
  ])('says what is wrong: %#', async (read, details) => {
    const { frame } = makeTestFrame([makeProvider('Disk', { onOpen: async () => ({ content: read() }) })]);
    const showAlert = vi.spyOn(frame.getServices().dialogs, 'showAlert');
    await openFile(frame, file('game.json'));
    const message = i18n._(showAlert.mock.calls[0]![0].message).replaceAll('\\', '');
    expect(message).toMatch(/^Ensure that you are connected/);
    expect(message).toMatch(details);
  });

  it('warns of a newer version also when its autosave was opened', async () => {
    const written: string[] = [];
    const onAutoSaveProject = async (project: Project) => void written.push(serializeToJSON(project));
    const onSaveProject = vi.fn(async () => ({ wasSaved: true, fileMetadata: file('new') }));
    const content = { ...lighthouse, vnVersion: '99.0.0' };
    const onOpen = async () => ({ content: written[0] ? JSON.parse(written[0]) : content });
    const operations = { onOpen, onAutoSaveProject, onSaveProject };
    const test = makeTestFrame([makeProvider('Disk', operations)]);
    await openFile(test.frame, file('new'));
    test.edit();
    await autoSaveProject(test.frame);
    test.frame.getServices().unsavedChanges.sealUnsavedChanges();
    const project = await openFile(test.frame, file('new.autosave'));
    await saveProject(test.frame);
    expect(test.asked).toEqual(['This project was made with a newer version']);
    // What this version saves is of this version.
    expect(serializeToJSON(project!)).not.toContain('99.0.0');
  });

  it('warns once before one of a newer version is saved', async () => {
    const onSaveProject = vi.fn(async () => ({ wasSaved: true, fileMetadata: file('new') }));
    const onOpen = async () => ({ content: { ...lighthouse, vnVersion: '99.0.0' } });
    const test = makeTestFrame([makeProvider('Disk', { onOpen, onSaveProject })]);
    await openFile(test.frame, file('new'));
    test.answers.push(false, true);
    for (const savesCount of [0, 1, 2]) {
      await saveProject(test.frame);
      expect(onSaveProject).toHaveBeenCalledTimes(savesCount);
    }
    expect(test.asked).toEqual(Array(2).fill('This project was made with a newer version'));
  });

  it('keeps the faces of skyboxes as they were in projects of earlier versions', async () => {
    const old = vn.ProjectHelper.createNewVNRTProject();
    old.insertNewLayout('Sky', 0);
    const getEffects = (project: typeof old) =>
      project.getLayout('Sky').getLayers().getLayer('').getEffects();
    getEffects(old).insertNewEffect('Sky', 0).setEffectType('Scene3D::Skybox');
    const content = serializeToJSObject(old) as object;
    const { frame } = makeTestFrame([makeProvider('Disk', { onOpen: async () => ({ content }) })]);
    const project = await openFile(frame, file('old'));
    expect(getEffects(project!).getEffect('Sky').getStringParameter('top')).toBe('Legacy');
  });

  it('trusts a new game, but no other project that lies in its place later', async () => {
    let properties: object;
    const onOpen = async () => ({ content: { ...lighthouse, properties } });
    const { frame } = makeTestFrame([makeProvider('Disk', { onOpen })]);
    const getTrust = async (stored: object, options?: OpenProjectOptions) => {
      properties = stored;
      await openFile(frame, { fileIdentifier: 'game.json' }, options);
      return getProjectTrust(frame.getServices().preferences, frame.store.getState().currentFileMetadata!);
    };
    expect(await getTrust({ projectUuid: 'own' }, { copyOf: null })).toBe('game');
    expect(await getTrust({ projectUuid: 'other' })).toBeNull();
    expect(await getTrust({})).toBeNull();
    expect(await getTrust({ projectUuid: 'own' })).toBe('game');
  });

  it('reopens it at the next start only when it has not frozen the editor', async () => {
    const onOpen = async ({ fileIdentifier }: FileMetadata) => ({ content: files[fileIdentifier]!() });
    const { frame } = makeTestFrame([makeProvider(localFileStorageProviderName, { onOpen })]);
    const { preferences } = frame.getServices();
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const open = async (name: string) => {
      const opening = openFile(frame, file(name)).catch(() => {});
      await vi.advanceTimersByTimeAsync(1000);
      await opening;
      return preferences.get(framePreferences.hasProjectOpened);
    };
    expect(await open('manual')).toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
    expect(preferences.get(framePreferences.hasProjectOpened)).toBe(true);
    // The one that is open stays open.
    expect(await open('damaged')).toBe(true);
    expect(await open('manual')).toBe(false);
    await askToCloseProject(frame);
    await vi.advanceTimersByTimeAsync(5000);
    expect(preferences.get(framePreferences.hasProjectOpened)).toBe(false);
  });

  it('reports a recent file whose storage provider is unknown', async () => {
    const { frame } = makeTestFrame([makeProvider('Disk', {})]);
    const recentFile = { fileMetadata: file('a'), storageProviderName: 'Moon' };
    await openFromFileMetadataWithStorageProvider(frame, recentFile);
    expect(shownBoxes).toEqual(['unknown-storage-provider']);
  });
});

/** A save that the test resolves. */
function makeSlowSave() {
  const saves: ((result: SaveResult) => void)[] = [];
  const onSaveProject = vi.fn(() => new Promise<SaveResult>((resolve) => saves.push(resolve)));
  const finish = async (result: SaveResult) => {
    saves.shift()!(result);
    await expect.poll(() => saves).toHaveLength(0);
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { onSaveProject, finish };
}

const openOperations: StorageProviderOperations = { onOpen: async () => ({ content: lighthouse }) };

describe('Saving', () => {
  const open = async (operations: StorageProviderOperations) => {
    const test = makeTestFrame([makeProvider('Disk', { ...openOperations, ...operations })]);
    const project = (await openFile(test.frame, file('lighthouse')))!;
    return { ...test, project };
  };
  const saved = { wasSaved: true, fileMetadata: { ...file('lighthouse'), lastModifiedDate: 5 } };

  it('runs one at a time, and keeps changes made meanwhile as unsaved', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const { frame, edit, getRecentFiles } = await open({ onSaveProject });
    edit();
    void saveProject(frame);
    await saveProject(frame);
    edit();
    await finish(saved);
    expect(onSaveProject).toHaveBeenCalledTimes(1);
    expect(getRecentFiles()).toEqual(['lighthouse']);
    expect(frame.store.getState()).toMatchObject({
      isSavingProject: false,
      currentFileMetadata: { lastModifiedDate: 5 },
    });
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
    void saveProject(frame);
    await finish(saved);
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(false);
  });

  it.each([
    ['stores', localFileStorageProviderName, 'drawing', 1],
    ['stores', cloudStorageProviderName, 'drawing', 1],
    ['leaves out, as too large,', cloudStorageProviderName, 'film', 0],
    ['contains', browserIndexedDBStorageProviderName, 'drawing', 0],
  ])('%s files that only the page has: %s, %s', async (_, provider, name, timesCount) => {
    const onSaveProject = vi.fn(async () => saved);
    const onAutoSaveProject = vi.fn(async () => {});
    const operations = { ...openOperations, onSaveProject, onAutoSaveProject };
    const { frame } = makeTestFrame([makeProvider(provider, operations)]);
    const project = (await openFile(frame, file('lighthouse')))!;
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) =>
      url === `blob:${name}` ? new Response('pixels') : Promise.reject(new TypeError()),
    );
    pageFilesTooLargeForCloud.add('blob:film');
    const storing = vi.spyOn(frame.getServices(), 'ensureResourcesAreFetched');
    const image = project.getResourcesManager().getResource('image');
    image.setFile('blob:of-an-earlier-page');
    await saveProject(frame);
    expect(storing).not.toHaveBeenCalled();
    image.setFile(`blob:${name}`);
    storing.mockImplementation(async () => {
      // The editor may end during the upload.
      expect(onAutoSaveProject).toHaveBeenCalledTimes(1);
      expect(onSaveProject).toHaveBeenCalledTimes(1);
    });
    await saveProject(frame);
    expect(storing).toHaveBeenCalledTimes(timesCount);
    expect(onSaveProject).toHaveBeenCalledTimes(2);
  });

  it('goes on until it names the files in their place that came meanwhile', async () => {
    const written: string[] = [];
    const versions: (string | undefined)[] = [];
    const onSaveProject: StorageProviderOperations['onSaveProject'] = async (project, metadata, options) => {
      const image = project.getResourcesManager().getResource('image');
      if (written.length === 0)
        edit({ kind: 'resources', place: { project } }, () => image.setFile('blob:drawing'));
      written.push(image.getFile());
      versions.push(options.previousVersion);
      return { wasSaved: true, fileMetadata: { ...metadata, version: `version ${written.length}` } };
    };
    const { frame, project } = await open({ onSaveProject });
    vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('pixels'));
    frame.getServices().ensureResourcesAreFetched = async () =>
      void replaceResourceFile(
        project.getResourcesManager().getResource('image'),
        'blob:drawing',
        'drawing.png',
      );
    expect(await saveProject(frame)).toMatchObject({ version: 'version 2' });
    expect(written).toEqual(['blob:drawing', 'drawing.png']);
    expect(versions).toEqual([undefined, 'version 1']);
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(false);
  });

  it('is awaited by all others that must not get lost, one after the other', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const { frame } = await open({ onSaveProject });
    const host = makeEditorHost(frame);
    const saves = [saveProject(frame), host.saveProject(), host.saveProject()];
    for (const _ of saves) await finish(saved);
    expect(await Promise.all(saves)).toEqual([saved.fileMetadata, null, null]);
  });

  it('is awaited by an autosave, which then holds the changes made meanwhile', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const onAutoSaveProject = vi.fn(async () => {});
    const { frame, project, edit } = await open({ onSaveProject, onAutoSaveProject });
    void saveProject(frame);
    edit();
    const autoSaving = autoSaveProject(frame);
    await Promise.resolve();
    expect(onAutoSaveProject).not.toHaveBeenCalled();
    await finish(saved);
    await autoSaving;
    expect(onAutoSaveProject).toHaveBeenCalledExactlyOnceWith(project, saved.fileMetadata);
  });

  it('waits for an autosave, which is written once for each change', async () => {
    let finishWriting = () => {};
    const onAutoSaveProject = vi.fn(() => new Promise<void>((resolve) => (finishWriting = resolve)));
    const onSaveProject = vi.fn(async () => saved);
    const { frame, edit } = await open({ onSaveProject, onAutoSaveProject });
    edit();
    const writing = [autoSaveProject(frame), autoSaveProject(frame)];
    const saving = saveProject(frame);
    await new Promise((resolve) => setTimeout(resolve));
    expect([onAutoSaveProject.mock.calls.length, onSaveProject.mock.calls.length]).toEqual([1, 0]);
    finishWriting();
    await Promise.all([...writing, saving]);
    expect(onSaveProject).toHaveBeenCalledOnce();
  });

  it('is followed by autosaves of the same changes until one is clearly newer', async () => {
    const onAutoSaveProject = vi.fn(async () => {});
    let date: number | null = null;
    const { frame, edit } = await open({ onAutoSaveProject, getAutoSaveCreationDate: async () => date });
    edit();
    for (const newDate of [null, 1, 1]) {
      await autoSaveProject(frame);
      date = newDate;
    }
    expect(onAutoSaveProject).toHaveBeenCalledTimes(2);
  });

  it('is followed by whole autosaves again after the browser has lost scenes that it kept for them', async () => {
    let isStorageFull = true;
    class KeptBlob extends Blob {
      private readonly isLost: boolean;
      constructor(parts: BlobPart[]) {
        super(parts);
        this.isLost = isStorageFull || parts.some((part) => part instanceof KeptBlob && part.isLost);
      }
      override text = async () => (this.isLost ? Promise.reject(new Error('It is lost.')) : super.text());
    }
    vi.stubGlobal('Blob', KeptBlob);
    onTestFinished(() => void vi.unstubAllGlobals());
    const onAutoSaveProject = async (project: Project) =>
      void (await (await serializeChanges(project)).text());
    const { frame, edit } = await open({ onAutoSaveProject });
    edit();
    await expect(autoSaveProject(frame)).rejects.toThrow('It is lost.');
    isStorageFull = false;
    expect(await autoSaveProject(frame)).toBe(true);
  });

  it('has the changes of an open dialog in its autosaves, until they are canceled', async () => {
    const onAutoSaveProject = vi.fn(async () => {});
    const { frame, edit } = await open({ onAutoSaveProject });
    edit();
    await autoSaveProject(frame);
    const draft = { subjects: new Set<object>(), changesCount: 1, onEdit() {}, onEditElsewhere() {} };
    openDrafts.add(draft);
    await autoSaveProject(frame);
    openDrafts.delete(draft);
    await autoSaveProject(frame);
    await autoSaveProject(frame);
    expect(onAutoSaveProject).toHaveBeenCalledTimes(3);
  });

  it('leaves an autosave of a project without other changes only while a dialog has some', async () => {
    const calls: string[] = [];
    const { frame, project } = await open({
      onAutoSaveProject: async () => void calls.push('write'),
      onRemoveAutoSave: async () => void calls.push('remove'),
    });
    const target = { kind: 'variables', place: { project }, variables: project.getVariables() } as const;
    const { result: dialog, unmount } = renderHook(() =>
      useSerializableObjectCancelableEditor({
        serializableObject: target.variables,
        targets: [target],
        onCancel() {},
      }),
    );
    onTestFinished(unmount);
    await autoSaveProject(frame);
    expect(calls).toEqual([]);
    edit(target, () => {});
    await autoSaveProject(frame);
    expect(calls).toEqual(['write']);
    await dialog.current.discardChanges();
    await expect.poll(() => calls).toEqual(['write', 'remove']);
  });

  it('in the middle of a drag leaves the project unsaved, even when that is canceled', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const { frame, project } = await open({ onSaveProject });
    const place = { project, layout: project.getLayoutAt(0) };
    const target = { kind: 'instances', place, instances: place.layout.getInitialInstances() } as const;
    const drag = () => edit(target, () => {}, { changed: [], inProgress: true });
    const { unsavedChanges } = frame.getServices();
    for (const isDuringSave of [true, false]) {
      drag();
      expect(unsavedChanges.hasUnsavedChanges).toBe(false);
      void saveProject(frame);
      if (isDuringSave) drag();
      await finish({ ...saved, fileMetadata: { ...saved.fileMetadata } });
      if (!isDuringSave) drag();
      expect(unsavedChanges.hasUnsavedChanges).toBe(true);
      edit(target, () => {}, { changed: [] });
      unsavedChanges.sealUnsavedChanges();
    }
  });

  it('ends before the project is reloaded, which gives up no later changes', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const onOpen = vi.fn(openOperations.onOpen!);
    const { frame, edit, answers, asked } = await open({ onSaveProject, onOpen });
    edit();
    void saveProject(frame);
    const reloading = reloadProject(frame);
    answers.push(2);
    expect(onOpen).toHaveBeenCalledOnce();
    await finish(saved);
    // As many as there were when the user asked for it.
    edit();
    expect(await reloading).toBeUndefined();
    expect(onOpen).toHaveBeenCalledTimes(2);
    expect(asked).toEqual(['Save the changes before closing?']);
  });

  it('ends before a chat restores an older version, which the next one adds after it', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const onOpen = async () => ({ content: lighthouse, version: 'old' });
    const { frame } = await open({ onSaveProject, onOpen });
    void saveProject(frame);
    const restoring = makeAiHost(frame).restoreVersion('old');
    await finish({ ...saved, fileMetadata: { ...saved.fileMetadata, version: 'new' } });
    expect(await restoring).toBe(true);
    expect(frame.store.getState().currentFileMetadata?.version).toBe('new');
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  });

  it('finishes before the next project opens, which can be saved at once then', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const onOpen = vi.fn(openOperations.onOpen!);
    const { frame, project } = await open({ onSaveProject, onOpen });
    void saveProject(frame);
    const opening = openFile(frame, file('next'), { askToLeave: noteOpenWork });
    await expect.poll(() => onOpen.mock.calls).toHaveLength(2);
    // The save may have a question.
    await expect.poll(() => frame.store.getState().loader).toBeNull();
    expect(frame.store.getState().currentProject).toBe(project);
    await finish(saved);
    await opening;
    expect(frame.store.getState()).toMatchObject({
      currentFileMetadata: file('next'),
      isSavingProject: false,
    });
    expect(() => project.getName()).toThrow();
  });

  it('leaves the changes of an open dialog neither saved nor lost without a question', async () => {
    const onSaveProject = vi.fn(async () => saved);
    const onSaveProjectAs = vi.fn(async () => saved);
    const { frame, project, asked, answers } = await open({ onSaveProject, onSaveProjectAs });
    const { result: dialog, unmount } = renderHook(() =>
      useSerializableObjectCancelableEditor({
        serializableObject: project.getVariables(),
        targets: [],
        onCancel() {},
      }),
    );
    onTestFinished(unmount);
    dialog.current.notifyOfChange();

    await saveProject(frame);
    await saveProjectAsWithStorageProvider(frame);
    answers.push(0);
    expect(await askToCloseProject(frame)).toBe(false);
    expect(asked).toEqual(['Save the changes before closing?']);
    expect(onSaveProject).not.toHaveBeenCalled();
    expect(onSaveProjectAs).not.toHaveBeenCalled();
    expect(frame.store.getState().snackMessage?.message.id).toContain('open dialog');

    frame.store.update({ openedDialog: { name: 'global variables' } });
    openDialog(frame, { name: 'share', initialTab: null });
    expect(frame.store.getState().openedDialog?.name).toBe('global variables');

    await dialog.current.discardChanges();
    openDialog(frame, { name: 'share', initialTab: null });
    expect(frame.store.getState().openedDialog?.name).toBe('share');
    expect(await saveProject(frame)).toEqual(saved.fileMetadata);
  });

  it('follows a new name in the cloud, with the questions of every save', async () => {
    const onSaveProject = vi.fn(async () => saved);
    const cloud = makeProvider(cloudStorageProviderName, { ...openOperations, onSaveProject });
    const { frame, asked, answers } = makeTestFrame([cloud]);
    await openFile(frame, file('lighthouse'));
    const version = { id: 'old' } as OpenedVersion['version'];
    frame.store.update({ openedVersion: { version, isRecovered: false } });
    answers.push(false, true);
    await reportProjectName(frame, 'Beacon');
    expect(onSaveProject).not.toHaveBeenCalled();
    await reportProjectName(frame, 'Beacon');
    expect(onSaveProject).toHaveBeenCalledOnce();
    expect(asked).toEqual(['Restore this version', 'Restore this version']);
  });

  it("offers a copy of somebody else's project", async () => {
    const onSaveProject = vi.fn(async () => saved);
    const onSaveProjectAs = vi.fn(async () => saved);
    const { frame, asked, answers } = await open({ onSaveProject, onSaveProjectAs });
    frame.store.update({ currentFileMetadata: { ...file('lighthouse'), ownerId: 'somebody' } });
    answers.push(true);
    await saveProject(frame);
    expect(asked).toEqual(['This project belongs to somebody else']);
    expect(onSaveProjectAs).toHaveBeenCalledOnce();
    expect(onSaveProject).not.toHaveBeenCalled();
  });

  it('reports when it failed, and when nothing was written', async () => {
    const onSaveProject = vi
      .fn<() => Promise<SaveResult>>()
      .mockRejectedValueOnce(new Error('disk full'))
      .mockResolvedValueOnce({ wasSaved: false, fileMetadata: null });
    const { frame, asked, edit } = await open({ onSaveProject });
    edit();
    await saveProject(frame);
    expect(asked).toEqual(['Unable to save the project']);
    expect(frame.store.getState()).toMatchObject({ isSavingProject: false, snackMessage: null });
    await saveProject(frame);
    expect(frame.store.getState().snackMessage?.message.id).toBe('The project was not saved.');
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  });

  it('tells an agent that it failed while the user still reads why', async () => {
    const { frame } = await open({ onSaveProject: async () => damaged() });
    vi.spyOn(frame.getServices().dialogs, 'showAlert').mockReturnValue(new Promise(() => {}));
    void saveProject(frame);
    expect(await makeEditorHost(frame).saveProject()).toMatch(/^Unable to save the project/);
  });

  it.each([
    ['a URL', {}, file('https://example.org/game.json')],
    ['somebody else', { onSaveProject: async () => saved }, { ...file('lighthouse'), ownerId: 'somebody' }],
    ['nowhere', {}, null],
  ])('asks for no other place in a window without a user: a project of %s', async (_, operations, place) => {
    const onSaveProjectAs = vi.fn(async () => saved);
    const { frame } = await open({ ...operations, onSaveProjectAs });
    frame.store.update({ currentFileMetadata: place });
    vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
    const answer = await makeEditorHost(frame).saveProject({ savesAnyway: true });
    expect(answer).toMatch(/^Unable to save the project\. It can only be read here\./);
    expect(onSaveProjectAs).not.toHaveBeenCalled();
  });

  it.each([
    ['was written', { onAutoSaveProject: async () => {} }, 'were written to the autosave'],
    [
      'could not be written',
      { onAutoSaveProject: async () => damaged() },
      'could not be kept in the autosave',
    ],
    ['has no place', {}, undefined],
  ])('that fails tells an agent whether an autosave has the changes: it %s', async (_, operations, text) => {
    const { frame, edit } = await open({ onSaveProject: async () => damaged(), ...operations });
    vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
    const save = async () =>
      /were .* autosave|could .* autosave/.exec((await makeEditorHost(frame).saveProject())!)?.[0];
    expect(await save()).toBeUndefined();
    edit();
    expect([await save(), await save()]).toEqual([text, text]);
  });

  it('of an earlier version, opened in place of a damaged one, waits for the user: agents learn of that', async () => {
    const { frame } = await open({ onSaveProject: async () => saved });
    const version = { id: 'old' } as OpenedVersion['version'];
    frame.store.update({ openedVersion: { version, isRecovered: true } });
    expect(await makeEditorHost(frame).saveProject()).toBe(
      'The user was asked how to save it, and has not saved it yet.',
    );
  });

  it('before the project closes follows one that an agent has begun during the question', async () => {
    const { frame, edit } = await open({ onSaveProject: async () => saved });
    edit();
    vi.spyOn(frame.getServices().dialogs, 'showYesNoCancel').mockImplementation(async () => {
      void makeEditorHost(frame).saveProject();
      await frame.store.waitFor(({ isSavingProject }) => isSavingProject);
      return 0;
    });
    expect(await askToCloseProject(frame)).toBe(true);
  });

  it.each([
    ['cancel', 2, true, 0],
    ["don't save", 1, false, 0],
    ['save', 0, false, 1],
  ])('is offered before the project closes: %s', async (_, answer, staysOpen, savesCount) => {
    const onSaveProject = vi.fn(async () => saved);
    const { frame, edit, answers } = await open({ onSaveProject });
    edit();
    answers.push(answer);
    expect(await askToCloseProject(frame)).toBe(!staysOpen);
    expect(frame.store.getState().currentProject !== null).toBe(staysOpen);
    expect(onSaveProject).toHaveBeenCalledTimes(savesCount);
  });

  it('is awaited when the project is closed right after', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const { frame, edit, asked } = await open({ onSaveProject });
    edit();
    void saveProject(frame);
    const isClosed = askToCloseProject(frame);
    await finish(saved);
    expect([await isClosed, asked]).toEqual([true, []]);
  });

  it('is followed by a question about what was changed meanwhile', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const { frame, edit, answers, asked } = await open({ onSaveProject });
    edit();
    answers.push(0);
    const isClosed = askToCloseProject(frame);
    await expect.poll(() => onSaveProject.mock.calls).toHaveLength(1);
    edit();
    await finish(saved);
    expect([await isClosed, asked]).toEqual([false, Array(2).fill('Save the changes before closing?')]);
  });

  it('keeps the project open when it fails before closing', async () => {
    const { frame, edit, answers } = await open({ onSaveProject: async () => damaged() });
    edit();
    answers.push(0);
    expect(await askToCloseProject(frame)).toBe(false);
    expect(frame.store.getState().currentProject).not.toBeNull();
  });
});

describe('Saving elsewhere', () => {
  const getImage = (project: Project) => project.getResourcesManager().getResource('image');
  const choose: StorageProviderOperations = {
    ...openOperations,
    onChooseSaveProjectAsLocation: async () => ({
      saveAsLocation: { name: 'Copy', fileIdentifier: '/new/place' },
      saveAsOptions: { generateNewProjectUuid: true },
    }),
  };
  const saveCopy: StorageProviderOperations['onSaveProjectAs'] = async (_project, _location, callbacks) => {
    await callbacks.onMoveResources({ newFileMetadata: file('/new/place') });
    return { wasSaved: true, fileMetadata: file('/new/place') };
  };

  const run = async (operations: StorageProviderOperations) => {
    const target = makeProvider('Target', operations);
    const onSavedElsewhere = vi.fn(async () => {});
    const test = makeTestFrame([makeProvider('Disk', { ...openOperations, onSavedElsewhere }), target]);
    const project = (await openFile(test.frame, file('lighthouse')))!;
    const oldUuid = project.getProjectUuid();
    project.setSavesOwner('first version');
    test.frame.getServices().ensureResourcesAreMoved = async (transfer) =>
      getImage(transfer.project).setFile('moved.png');
    await saveProjectAsWithStorageProvider(test.frame, target);
    const image = getImage(project).getFile();
    return {
      ...test,
      onSavedElsewhere,
      project,
      image,
      isSameGame: project.getProjectUuid() === oldUuid && project.getSavesOwner() === 'first version',
      gameId: getProjectGame(project).gameId,
    };
  };

  it('makes the new location that of the project', async () => {
    const test = await run({ ...choose, onSaveProjectAs: saveCopy });
    expect([test.project.getName(), test.image, test.isSameGame, test.gameId]).toEqual([
      'Copy',
      'moved.png',
      false,
      '',
    ]);
    expect(test.getCurrentProviderName()).toBe('Target');
    expect(test.frame.store.getState().currentFileMetadata).toEqual(file('/new/place'));
    expect(test.onSavedElsewhere).toHaveBeenCalledExactlyOnceWith(file('lighthouse'));
  });

  it('lets the project be saved where it is until the new place is known', async () => {
    const onSaveProject = vi.fn(async () => ({ wasSaved: true, fileMetadata: file('lighthouse') }));
    let choosePlace = () => {};
    const target = makeProvider('Target', {
      async onChooseSaveProjectAsLocation(options) {
        await new Promise<void>((resolve) => {
          choosePlace = resolve;
        });
        return choose.onChooseSaveProjectAsLocation!(options);
      },
      onSaveProjectAs: saveCopy,
    });
    const { frame, getCurrentProviderName } = makeTestFrame([
      makeProvider('Disk', { ...openOperations, onSaveProject }),
      target,
    ]);
    await openFile(frame, file('lighthouse'));
    const saving = saveProjectAsWithStorageProvider(frame, target);
    expect(await saveProject(frame)).toEqual(file('lighthouse'));
    expect(getCurrentProviderName()).toBe('Disk');
    choosePlace();
    expect(await saving).toEqual(file('/new/place'));
  });

  it('offers to save the file alone while a save does not end, and lets that one go on', async () => {
    const { onSaveProject, finish } = makeSlowSave();
    const savedAlone: string[][] = [];
    const onSaveFileAlone = async (project: Project) => {
      savedAlone.push([project.getName(), project.getProjectUuid(), getImage(project).getFile()]);
      return file('/new/place');
    };
    const onSaveProjectAs = vi.fn(saveCopy);
    const target = makeProvider('Target', { ...choose, onSaveProjectAs, onSaveFileAlone });
    const { frame, answers, edit, getRecentFiles } = makeTestFrame([
      makeProvider('Disk', { ...openOperations, onSaveProject }),
      target,
    ]);
    await openFile(frame, file('lighthouse'));
    edit();
    void saveProject(frame);
    const saveElsewhere = async (answer: boolean) => {
      answers.push(answer);
      vi.useFakeTimers();
      const saving = saveProjectAsWithStorageProvider(frame, target);
      await vi.advanceTimersByTimeAsync(5000);
      vi.useRealTimers();
      return { saving };
    };
    expect(await (await saveElsewhere(true)).saving).toBeUndefined();
    expect(getRecentFiles()).toEqual(['/new/place', 'lighthouse']);
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
    const { saving } = await saveElsewhere(false);
    expect(onSaveProjectAs).not.toHaveBeenCalled();
    let finishCopy = () => {};
    frame.getServices().ensureResourcesAreMoved = async ({ project }) => {
      getImage(project).setFile('moved.png');
      await new Promise<void>((resolve) => (finishCopy = resolve));
    };
    await finish({ wasSaved: true, fileMetadata: file('lighthouse') });
    // The copy waits for the same disk, and names a file that only the new place has.
    expect(await (await saveElsewhere(true)).saving).toBeUndefined();
    const next = await saveElsewhere(false);
    frame.getServices().ensureResourcesAreMoved = async () => {};
    finishCopy();
    expect([await saving, await next.saving]).toEqual([file('/new/place'), file('/new/place')]);
    expect(savedAlone).toEqual(Array(2).fill(['Lighthouse', 'game', 'assets/image.file']));
  });

  it('brings all files from the former place, also those added or replaced meanwhile, before the project closes', async () => {
    let finishWriting = () => {};
    const onAutoSaveProject = () => new Promise<void>((resolve) => (finishWriting = resolve));
    const target = makeProvider('Target', { ...choose, onSaveProjectAs: saveCopy });
    const { frame, answers, ...test } = makeTestFrame([
      makeProvider('Disk', { ...openOperations, onAutoSaveProject }),
      target,
    ]);
    const project = (await openFile(frame, file('lighthouse')))!;
    const resources = project.getResourcesManager();
    const moves: (FileMetadata | null)[] = [];
    frame.getServices().ensureResourcesAreMoved = async ({ oldFileMetadata }) => {
      moves.push(oldFileMetadata);
      const added = new vn.ImageResource();
      added.setName('added');
      if (moves.length === 2) edit({ kind: 'resources', place: { project }, resourceNames: ['image'] });
      else resources.addResource(added);
    };
    test.edit();
    void autoSaveProject(frame);
    const saving = saveProjectAsWithStorageProvider(frame, target);
    await frame.store.waitFor(({ isSavingProject }) => isSavingProject);
    const closing = closeProject(frame, noteOpenWork(frame));
    finishWriting();
    // What is changed during a save isn't in it.
    answers.push(1);
    expect(await saving).toEqual(file('/new/place'));
    expect(await closing).toBe(true);
    expect(moves).toEqual(Array(3).fill(file('lighthouse')));
  });

  it('looks in the former place for no file that it has downloaded to the new one', async () => {
    const target = makeProvider('Target', { ...choose, onSaveProjectAs: saveCopy });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    const project = (await openFile(frame, file('lighthouse')))!;
    const url = 'https://pictures.example/image.png';
    getImage(project).setFile(url);
    const services = frame.getServices();
    const getFiles = ({ project: copy }: { project: Project }) =>
      copy.getResourcesManager().resources.map((resource) => resource.getFile());
    const moved: string[][] = [];
    services.ensureResourcesAreMoved = async (transfer) => void moved.push(getFiles(transfer));
    const downloaded: string[][] = [];
    services.ensureResourcesAreFetched = async (transfer) => {
      downloaded.push(getFiles(transfer));
      if (downloaded.length > 1) return;
      replaceResourceFile(getImage(transfer.project), url, 'image.png');
      const another = new vn.ImageResource();
      another.setName('another');
      another.setFile('another.png');
      project.getResourcesManager().addResource(another);
    };
    await saveProjectAsWithStorageProvider(frame, target);
    expect(moved).toEqual([expect.arrayContaining([url]), ['another.png']]);
    expect(downloaded).toEqual(moved);
    expect(getImage(project).getFile()).toBe('image.png');
  });

  it.each([
    ['fails', damaged, ['moved.png', 'drawing.png', 'mine.png']],
    ['succeeds', null, ['new/moved.png', 'new/drawing.png', 'new/mine.png']],
  ])('leaves alone what the user changes meanwhile when it %s', async (_, fail, files) => {
    const target = makeProvider('Target', {
      ...choose,
      async onSaveProjectAs(...args) {
        const result = await saveCopy(...args);
        drawn!.setFile('drawing.png');
        chosen!.setFile('mine.png');
        project.setName('Mine');
        return fail ? fail() : result;
      },
    });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    const project = (await openFile(frame, file('lighthouse')))!;
    const resources = ['moved', 'drawn', 'chosen'].map((name) => {
      const resource = new vn.ImageResource();
      resource.setName(name);
      resource.setFile(`${name}.png`);
      project.getResourcesManager().addResource(resource);
      return project.getResourcesManager().getResource(name);
    });
    const [, drawn, chosen] = resources;
    frame.getServices().ensureResourcesAreMoved = async (transfer) => {
      for (const resource of transfer.project.getResourcesManager().resources)
        resource.setFile(`new/${resource.getFile()}`);
    };
    await saveProjectAsWithStorageProvider(frame, target);
    expect(resources.map((resource) => resource.getFile())).toEqual(files);
    expect(project.getName()).toBe('Mine');
  });

  it('moves no file before it has arrived in the former place', async () => {
    const target = makeProvider('Target', { ...choose, onSaveProjectAs: saveCopy });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    const project = (await openFile(frame, file('lighthouse')))!;
    const image = project.getResourcesManager().getResource('image');
    const services = frame.getServices();
    let arrive = () => {};
    services.ensureResourcesAreFetched = () =>
      new Promise((resolve) => {
        arrive = () => {
          image.setFile('downloaded.png');
          resolve();
        };
      });
    const fetching = fetchNewlyAddedResources(frame);
    services.ensureResourcesAreFetched = async () => {};
    const moved: string[] = [];
    services.ensureResourcesAreMoved = async (transfer) =>
      void moved.push(getImage(transfer.project).getFile());
    const saving = saveProjectAsWithStorageProvider(frame, target);
    await frame.store.waitFor(({ isSavingProject }) => isSavingProject);
    await new Promise((resolve) => setTimeout(resolve));
    arrive();
    await Promise.all([fetching, saving]);
    expect(moved).toEqual(['downloaded.png']);
  });

  it('says so when the project was closed before its new place was known', async () => {
    const onSaveProjectAs = vi.fn(saveCopy);
    const target = makeProvider('Target', {
      async onChooseSaveProjectAsLocation(options) {
        await closeProject(frame, noteOpenWork(frame));
        return choose.onChooseSaveProjectAsLocation!(options);
      },
      onSaveProjectAs,
    });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    await openFile(frame, file('lighthouse'));
    await saveProjectAsWithStorageProvider(frame, target);
    expect(onSaveProjectAs).not.toHaveBeenCalled();
    expect(frame.store.getState().snackMessage?.message.id).toContain('No copy was saved');
  });

  it('brings what is added during the save to the new place', async () => {
    let fetching: Promise<void> | undefined;
    const target = makeProvider('Target', {
      ...choose,
      async onSaveProjectAs(...args) {
        fetching = fetchNewlyAddedResources(frame);
        return saveCopy(...args);
      },
    });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    await openFile(frame, file('lighthouse'));
    const places: string[] = [];
    frame.getServices().ensureResourcesAreFetched = async ({ fileMetadata, storageProvider }) =>
      void places.push(`${storageProvider.internalName}:${fileMetadata.fileIdentifier}`);
    await saveProjectAsWithStorageProvider(frame, target);
    await fetching;
    expect(new Set(places)).toEqual(new Set(['Target:/new/place']));
  });

  it('brings a picture that was drawn while the copy was written, which leaves the project unsaved', async () => {
    const written: string[] = [];
    const target = makeProvider('Target', {
      ...choose,
      async onSaveProjectAs(copy, ...args) {
        const result = await saveCopy(copy, ...args);
        const place = { project: frame.store.getState().currentProject! };
        edit({ kind: 'resources', place }, () => getImage(place.project).setFile('blob:drawing'));
        written.push(getImage(copy).getFile());
        return result;
      },
    });
    const { frame } = makeTestFrame([makeProvider('Disk', openOperations), target]);
    const project = (await openFile(frame, file('lighthouse')))!;
    frame.getServices().ensureResourcesAreFetched = async (transfer) =>
      void replaceResourceFile(getImage(transfer.project), 'blob:drawing', 'drawing.png');
    expect(await saveProjectAsWithStorageProvider(frame, target)).toEqual(file('/new/place'));
    expect([...written, getImage(project).getFile()]).toEqual(['assets/image.file', 'drawing.png']);
    expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  });

  it('saves automatically while a copy is downloaded', async () => {
    let close = (_: SaveResult) => {};
    const onSaveProjectAs = vi.fn(() => new Promise<SaveResult>((resolve) => (close = resolve)));
    const download = makeProvider('Download', { onSaveProjectAs });
    const onAutoSaveProject = vi.fn(async () => {});
    const test = makeTestFrame([makeProvider('Disk', { ...openOperations, onAutoSaveProject }), download]);
    await openFile(test.frame, file('lighthouse'));
    test.edit();
    const downloading = saveProjectAsWithStorageProvider(test.frame, download);
    await vi.waitFor(() => expect(onSaveProjectAs).toHaveBeenCalled());
    await autoSaveProject(test.frame);
    expect(onAutoSaveProject).toHaveBeenCalledOnce();
    close({ wasSaved: false, fileMetadata: null });
    expect(await downloading).toBeUndefined();
  });

  it.each<[string, StorageProviderOperations, string | undefined]>([
    [
      'when the person cancels',
      { onChooseSaveProjectAsLocation: async () => ({ saveAsLocation: null, saveAsOptions: null }) },
      undefined,
    ],
    [
      'when the place is no good',
      { canFileMetadataBeSafelySavedAs: async (chosen) => chosen.fileIdentifier !== '/new/place' },
      undefined,
    ],
    [
      'when nothing was written',
      { onSaveProjectAs: async (...args) => ({ ...(await saveCopy(...args)), wasSaved: false }) },
      'An error occurred. Please try again.',
    ],
    ['when it fails', { onSaveProjectAs: async () => damaged() }, undefined],
    // A download is not a location to save to.
    [
      'when it only gave a copy away',
      { onOpen: undefined, onSaveProjectAs: async () => ({ wasSaved: false, fileMetadata: null }) },
      undefined,
    ],
  ])('leaves the project as it was %s', async (_, operations, snackMessage) => {
    const test = await run({ ...choose, onSaveProjectAs: saveCopy, ...operations });
    expect([test.project.getName(), test.isSameGame, test.gameId]).toEqual(['Lighthouse', true, 'published']);
    expect(test.image).not.toBe('moved.png');
    expect(test.getCurrentProviderName()).toBe('Disk');
    expect(test.frame.store.getState()).toMatchObject({
      isSavingProject: false,
      currentFileMetadata: file('lighthouse'),
    });
    expect(test.frame.store.getState().snackMessage?.message.id).toBe(snackMessage);
  });
});

it('frees a project that is closed, with its tabs, once the files of its resources have arrived', async () => {
  const { frame } = makeTestFrame([makeProvider('Disk', openOperations)]);
  const project = (await openFile(frame, file('lighthouse')))!;
  expect(frame.store.getState().editorTabs.panes.center.editors.length).toBeGreaterThan(1);
  let arrive = () => {};
  frame.getServices().ensureResourcesAreFetched = () => new Promise((resolve) => (arrive = resolve));
  const fetching = fetchNewlyAddedResources(frame);
  await closeProject(frame, noteOpenWork(frame));
  await new Promise((resolve) => setTimeout(resolve));
  expect(project.isAlive).toBe(true);
  arrive();
  await fetching;
  await vi.waitFor(() => expect(() => project.getName()).toThrow(), 30_000);
  expect(frame.store.getState().editorTabs.panes.center.editors).toHaveLength(1);
});
