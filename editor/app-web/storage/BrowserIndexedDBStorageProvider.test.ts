import { createCoreLibrary } from '@core/initialize';
import type { BrowserProjectRecord } from '@editor/storage/browserProjectsDatabase';
import type { SaveOptions } from '@editor/storage/StorageProvider';
import { expect, it, vi } from 'vitest';
import { BrowserIndexedDBStorageProvider } from './BrowserIndexedDBStorageProvider';

const records = vi.hoisted(() => new Map<string, BrowserProjectRecord>());
vi.mock('@foundation/browser/IndexedDatabase', () => ({
  IndexedDatabase: class {
    async run(_store: string, _mode: string, makeRequest: (store: object) => IDBRequest) {
      const request = makeRequest({
        get: (id: string) => ({ result: records.get(id) }),
        put: (record: BrowserProjectRecord) => records.set(record.id, record),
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
  expect([await save(), await save()]).toEqual([true, true]);
  expect(questions.showConfirmation).not.toHaveBeenCalled();

  saveInOtherTab(2);
  // It was read again, but could not be opened.
  await operations.onOpen!(file);
  questions.showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  expect([await save(), records.get('game')!.name]).toEqual([false, 'Theirs']);
  expect([await save(), await save()]).toEqual([true, true]);
  expect(questions.showConfirmation).toHaveBeenCalledTimes(2);

  const saving = save();
  saveInOtherTab(3);
  questions.showConfirmation.mockResolvedValueOnce(false);
  expect([await saving, records.get('game')!.name]).toEqual([false, 'Theirs']);
});

it('keeps a file that was saved before when the browser can no longer read it', async () => {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const url = URL.createObjectURL(new Blob(['picture']));
  project.load({ resources: { resources: [{ kind: 'image', name: 'hero.png', file: url }] } });
  const { onSaveProject } = BrowserIndexedDBStorageProvider.createOperations({} as never);
  const save = () => onSaveProject!(project, { fileIdentifier: 'pictures' }, {} as SaveOptions, {} as never);
  await save();
  URL.revokeObjectURL(url);
  await save();
  expect(await records.get('pictures')!.files![url]!.text()).toBe('picture');
});
