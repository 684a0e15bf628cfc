import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { createNewEmptyProject, type NewProjectSource } from '@editor/storage/newProjectSources';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { beforeEach, expect, it, vi } from 'vitest';
import { createProject } from './createProject';
import { makeProvider, makeTestFrame } from './testing/makeTestFrame';
import { getProjectTrust } from './trustedProjects';

globalThis.vn = createCoreLibrary();
vi.stubGlobal('window', { location: { href: 'https://editor.example/' } });

const template = buildRichProject();
const templateFile = { fileIdentifier: 'https://templates.example/lighthouse.json' };

const web = makeProvider('Web', {
  onOpen: async () => ({ content: serializeToJSObject(template) as object }),
});
const disk = makeProvider('Disk', {
  onOpen: async () => ({ content: {} }),
  async onSaveProjectAs(_project, location, { onStartSaving, onMoveResources }) {
    onStartSaving();
    const fileMetadata = { fileIdentifier: location!.fileIdentifier! };
    await onMoveResources({ newFileMetadata: fileMetadata });
    return { wasSaved: true, fileMetadata };
  },
});
const fullDisk = makeProvider('Full disk', {
  onOpen: async () => ({ content: {} }),
  onSaveProjectAs: () => Promise.reject(new Error('No space left')),
});

const fromTemplate = (): NewProjectSource => ({
  project: null,
  storageProvider: web,
  fileMetadata: templateFile,
  templateSlug: 'lighthouse',
  analyticsMetadata: createNewEmptyProject({ creationSource: 'default' }).analyticsMetadata,
});
const getSetup = (storageProvider: StorageProvider) => ({
  projectName: 'My game',
  storageProvider,
  saveAsLocation: { fileIdentifier: '/games/mine.json' },
  creationSource: 'default',
});

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  return () => vi.restoreAllMocks();
});

it('creates an independent game from a template, saves it and opens it', async () => {
  const { frame, getCurrentProviderName, getRecentFiles } = makeTestFrame([disk, web]);
  const { createdProject } = await createProject(frame, fromTemplate, getSetup(disk), {
    openAllScenes: true,
  });
  const { currentProject, currentFileMetadata, editorTabs } = frame.store.getState();
  expect(currentProject).toBe(createdProject);
  expect(currentFileMetadata).toEqual({ fileIdentifier: '/games/mine.json' });
  expect(createdProject!.getProjectUuid()).not.toBe(template.getProjectUuid());
  expect({
    name: createdProject!.getName(),
    version: createdProject!.getVersion(),
    author: createdProject!.getAuthor(),
    authorIds: createdProject!.getAuthorIds().size(),
    template: createdProject!.getTemplateSlug(),
    size: [createdProject!.getGameResolutionWidth(), createdProject!.getGameResolutionHeight()],
    hasLogo: createdProject!.getLoadingScreen().isVarnothLogoShownDuringLoadingScreen(),
  }).toEqual({
    name: 'My game',
    version: '1.0.0',
    author: '',
    authorIds: 0,
    template: 'lighthouse',
    size: [1280, 720],
    hasLogo: false,
  });
  expect(editorTabs.panes.center.editors.map(({ projectItemName }) => projectItemName)).toContain('Shore');
  expect(getCurrentProviderName()).toBe('Disk');
  expect(getRecentFiles()).toEqual(['/games/mine.json']);
});

it('lets the user give up a template that never arrives', async () => {
  const { frame } = makeTestFrame([disk, web]);
  const never = vi.fn((_signal: AbortSignal) => new Promise<NewProjectSource>(() => {}));
  const creation = createProject(frame, never, getSetup(disk));
  await expect.poll(() => frame.store.getState().loader?.onCancel).toBeDefined();
  frame.store.getState().loader!.onCancel!();
  expect(await creation).toEqual({ createdProject: null });
  expect(never.mock.lastCall![0].aborted).toBe(true);
  expect(frame.store.getState()).toMatchObject({
    loader: null,
    isOpeningProject: false,
    currentProject: null,
  });
});

it.each([
  ['https://editor.example/templates/lighthouse.json', 'game'],
  ['https://elsewhere.example/templates/lighthouse.json', null],
  // A bought template, which is its seller's.
  ['blob:https://editor.example/1', null],
])('a game made from %s is trusted: %s', async (fileIdentifier, trust) => {
  const { frame } = makeTestFrame([disk, web]);
  await createProject(frame, () => ({ ...fromTemplate(), fileMetadata: { fileIdentifier } }), getSetup(disk));
  const { currentFileMetadata } = frame.store.getState();
  expect(getProjectTrust(frame.getServices().preferences, currentFileMetadata!)).toBe(trust);
});

it('creates only one game on a double click', async () => {
  const { frame } = makeTestFrame([disk, web]);
  const [first, second] = await Promise.all(
    [1, 2].map(() => createProject(frame, fromTemplate, getSetup(disk))),
  );
  expect(frame.store.getState().currentProject).toBe(first!.createdProject);
  expect(second!.createdProject).toBeNull();
  expect((await createProject(frame, fromTemplate, getSetup(disk))).createdProject).not.toBeNull();
});

it('leaves a project alone that was opened while the new game was asked for', async () => {
  const { frame } = makeTestFrame([disk, web]);
  const { createdProject } = await createProject(frame, fromTemplate, getSetup(disk));
  const late = await createProject(frame, fromTemplate, getSetup(disk), { replacedProject: null });
  expect(late.createdProject).toBeNull();
  expect(frame.store.getState().currentProject).toBe(createdProject);
});

it('creates an empty game of the requested size', async () => {
  const { frame } = makeTestFrame([disk]);
  const setup = {
    ...getSetup(disk),
    width: 720,
    height: 1280,
    orientation: 'portrait',
    optimizeForPixelArt: true,
  };
  const { createdProject } = await createProject(frame, () => createNewEmptyProject(setup), setup);
  expect(createdProject!.getGameResolutionHeight()).toBe(1280);
  expect(createdProject!.getOrientation()).toBe('portrait');
  expect(createdProject!.getScaleMode()).toBe('nearest');
  expect(createdProject!.getPixelsRounding()).toBe(true);
});

it('keeps the open project and its storage when the new one cannot be saved', async () => {
  const { frame, getCurrentProviderName, asked } = makeTestFrame([disk, web, fullDisk]);
  const { createdProject } = await createProject(frame, fromTemplate, getSetup(disk));
  const failed = await createProject(frame, fromTemplate, getSetup(fullDisk));
  expect(failed.createdProject).toBeNull();
  expect(asked).toEqual(['Unable to create the project']);
  expect(frame.store.getState()).toMatchObject({
    currentFileMetadata: { fileIdentifier: '/games/mine.json' },
    loader: null,
  });
  expect(frame.store.getState().currentProject).toBe(createdProject);
  expect(getCurrentProviderName()).toBe('Disk');
});

it('does not keep the source as the location of the game, so that saving asks for one', async () => {
  const { frame, getCurrentProviderName } = makeTestFrame([disk, web]);
  await createProject(frame, fromTemplate, getSetup(makeProvider('Empty', {})));
  const { currentProject, currentFileMetadata } = frame.store.getState();
  expect(currentFileMetadata).toEqual({
    ...templateFile,
    gameId: currentProject!.getProjectUuid(),
    name: 'My game',
  });
  expect(getCurrentProviderName()).toBe('Web');
});
