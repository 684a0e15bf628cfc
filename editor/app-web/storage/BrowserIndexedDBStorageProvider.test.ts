/*
 * Tests how browser projects are saved, autosaved and listed, with maps in memory for the
 * IndexedDB stores. Another tab is played by writing a record with another time straight into a
 * map. The maps live as long as the module and only the last test clears the projects, so the
 * others each use an id of their own.
 */
import { createCoreLibrary } from '@core/initialize';
import type { BrowserProjectRecord } from '@editor/storage/browserProjectsDatabase';
import { storagePreferences } from '@editor/storage/preferences';
import type { SaveOptions } from '@editor/storage/StorageProvider';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, vi } from 'vitest';
import { BrowserIndexedDBStorageProvider } from './BrowserIndexedDBStorageProvider';
import { listLostProjects } from './LostProjects';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs the maps by then.
 */
const stores = vi.hoisted(() => ({
  projects: new Map<string, BrowserProjectRecord>(),
  autosaves: new Map<string, BrowserProjectRecord>(),
}));
const records = stores.projects;
vi.mock('@foundation/browser/IndexedDatabase', () => ({
  IndexedDatabase: class {
    /**
     * Nothing is awaited between making the request and returning its result, so no other write
     * can come in between, as in a real transaction.
     */
    async run(name: keyof typeof stores, _mode: string, makeRequest: (store: object) => IDBRequest) {
      const records = stores[name];
      const request = makeRequest({
        // A missing record gives undefined as the result, just as IndexedDB does.
        get: (id: string) => ({ result: records.get(id) }),
        getAllKeys: () => ({ result: [...records.keys()] }),
        put: (record: BrowserProjectRecord) => records.set(record.id, record),
        delete: (id: string) => records.delete(id),
      });
      request.onsuccess?.(new Event('success'));
      return request.result;
    }
  },
}));

it('asks before it replaces what another tab saved, and only then', async () => {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const operations = BrowserIndexedDBStorageProvider.createOperations({} as never);
  const file = { fileIdentifier: 'game' };
  const questions = { showAlert: vi.fn(), showConfirmation: vi.fn() };
  const save = async () =>
    (await operations.onSaveProject!(project, file, {} as SaveOptions, questions)).wasSaved;
  const saveInOtherTab = (updatedAt: number) =>
    records.set('game', { id: 'game', name: 'Theirs', gameId: '', json: '{}', createdAt: 1, updatedAt });

  saveInOtherTab(1);
  (await operations.onOpen!(file)).onOpened!();
  // The second save finds the record that the first one wrote, and must not take it for that of
  // another tab.
  expect([await save(), await save()]).toEqual([true, true]);
  expect(questions.showConfirmation).not.toHaveBeenCalled();

  saveInOtherTab(2);
  // It was read again, but could not be opened.
  await operations.onOpen!(file);
  // The first answer refuses and leaves the other tab's record as it is. The second accepts, and
  // the save after it has nothing to ask, which makes two questions for three saves.
  questions.showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  expect([await save(), records.get('game')!.name]).toEqual([false, 'Theirs']);
  expect([await save(), await save()]).toEqual([true, true]);
  expect(questions.showConfirmation).toHaveBeenCalledTimes(2);

  // Not awaited yet: the other tab writes after this save has begun, and the save still has to
  // notice it.
  const saving = save();
  saveInOtherTab(3);
  // Still in time, as nothing has been awaited since the save began.
  questions.showConfirmation.mockResolvedValueOnce(false);
  expect([await saving, records.get('game')!.name]).toEqual([false, 'Theirs']);
});

it.each([
  ['shown', false],
  ['hidden', true],
])(
  'asks before an autosave of a %s page replaces what another tab had saved before it',
  async (_, hidden) => {
    vi.stubGlobal('document', { hidden });
    globalThis.vn = createCoreLibrary();
    const project = vn.ProjectHelper.createNewVNRTProject();
    const operations = BrowserIndexedDBStorageProvider.createOperations({} as never);
    const file = { fileIdentifier: 'raft' };
    const save = (updatedAt: number) =>
      records.set('raft', { id: 'raft', name: 'Raft', gameId: '', json: '{}', createdAt: 1, updatedAt });
    save(1);
    (await operations.onOpen!(file)).onOpened!();
    // This tab has opened the record of time 1, so its autosave builds on that and lacks what was
    // saved at time 2.
    save(2);
    await operations.onAutoSaveProject!(project, file);
    expect(await operations.isAutoSaveMissingOtherSaves!(file)).toBe(true);

    // The page has ended since.
    (await operations.onOpen!(file)).onOpened!();
    // The autosave has metadata of its own and is opened with it like any file.
    const autosave = await operations.onOpen!((await operations.onGetAutoSave!(file))!);
    expect(autosave.content).toEqual(project.save());
    autosave.onOpened!();
    const questions = { showAlert: vi.fn(), showConfirmation: vi.fn(async () => false) };
    // The record of time 2 was opened just before, but the content now comes from an autosave
    // based on time 1. Saving it without a question would drop the other tab's changes.
    expect(await operations.onSaveProject!(project, file, {} as SaveOptions, questions)).toMatchObject({
      wasSaved: false,
    });
    expect(questions.showConfirmation).toHaveBeenCalledOnce();
  },
);

it('removes an autosave without changes, but not that of another tab', async () => {
  vi.stubGlobal('document', { hidden: false });
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const { onAutoSaveProject, onRemoveAutoSave } = BrowserIndexedDBStorageProvider.createOperations(
    {} as never,
  );
  const file = { fileIdentifier: 'kite' };
  const hasAutosave = () => stores.autosaves.has('kite');
  await onAutoSaveProject!(project, file);
  // The same autosave but for the time of its creation, which is all that tells the two apart
  // here.
  const ofOtherTab = { ...stores.autosaves.get('kite')!, createdAt: 1 };
  await onRemoveAutoSave!(file);
  expect(hasAutosave()).toBe(false);
  // Put in after the tab has removed its own, so the same call now meets one that it didn't write.
  stores.autosaves.set('kite', ofOtherTab);
  await onRemoveAutoSave!(file);
  expect(hasAutosave()).toBe(true);
});

it('keeps a file that was saved before when the browser can no longer read it', async () => {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const url = URL.createObjectURL(new Blob(['picture']));
  project.load({ resources: { resources: [{ kind: 'image', name: 'hero.png', file: url }] } });
  const { onSaveProject } = BrowserIndexedDBStorageProvider.createOperations({} as never);
  // The last argument has no functions, so a save that wanted to ask something would fail the
  // test.
  const save = () => onSaveProject!(project, { fileIdentifier: 'pictures' }, {} as SaveOptions, {} as never);
  await save();
  // From here on the URL leads nowhere, and the picture can only come from the record of the first
  // save.
  URL.revokeObjectURL(url);
  await save();
  expect(await records.get('pictures')!.files![url]!.text()).toBe('picture');
});

it('lists projects again that the preferences have lost, the newest first', async () => {
  // Projects left by the tests above would count as lost, too.
  records.clear();
  for (const [id, updatedAt] of [
    ['listed', 1],
    ['newest', 3],
    ['older', 2],
  ] as const)
    records.set(id, { id, name: id, gameId: '', json: '{}', createdAt: 1, updatedAt });
  const preferences = new PreferencesStore();
  const getIds = () =>
    preferences.get(storagePreferences.recentProjectFiles).map((file) => file.fileMetadata.fileIdentifier);
  // Already in the preferences, so it must not be added a second time.
  const listed = { fileMetadata: { fileIdentifier: 'listed' }, storageProviderName: 'BrowserIndexedDB' };
  preferences.set(storagePreferences.recentProjectFiles, [listed]);
  await listLostProjects(preferences);
  // The lost ones go in front, time 3 before time 2, and the listed one stays behind them.
  expect(getIds()).toEqual(['newest', 'older', 'listed']);
});
