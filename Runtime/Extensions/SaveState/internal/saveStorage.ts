import { getStorageKey } from '@runtime/engine';

export interface StoredSave {
  name: string;
  text: string;
  savedAt: number;
  updatedAt: number;
}

const storeName = 'saves';

const settle = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Resolves once the transaction is on the disk. */
async function withStore<Result>(
  mode: IDBTransactionMode,
  use: (store: IDBObjectStore) => Promise<Result>,
): Promise<Result> {
  const opening = indexedDB.open(getStorageKey('save-states'));
  opening.onupgradeneeded = () => opening.result.createObjectStore(storeName, { keyPath: 'name' });
  const database = await settle(opening);
  try {
    const transaction = database.transaction(storeName, mode, { durability: 'strict' });
    const completed = new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = () => reject(transaction.error);
    });
    const [result] = await Promise.all([use(transaction.objectStore(storeName)), completed]);
    return result;
  } finally {
    database.close();
  }
}

export const findSave = (name: string): Promise<StoredSave | undefined> =>
  withStore('readonly', (store) => settle(store.get(name)));

export async function readSave(name: string): Promise<string> {
  const save = await findSave(name);
  if (!save) throw new Error(`there is no save "${name}"`);
  return save.text;
}

export const writeSave = (name: string, text: string): Promise<unknown> =>
  withStore('readwrite', async (store) => {
    const old: StoredSave | undefined = await settle(store.get(name));
    const now = Date.now();
    return settle(store.put({ name, text, savedAt: old?.savedAt ?? now, updatedAt: now }));
  });

export const deleteSave = (name: string): Promise<unknown> =>
  withStore('readwrite', (store) => settle(store.delete(name)));

/** The most recent first. */
export async function listSaves(): Promise<Omit<StoredSave, 'text'>[]> {
  const saves: StoredSave[] = await withStore('readonly', (store) => settle(store.getAll()));
  return saves.map(({ text: _, ...save }) => save).sort((a, b) => b.updatedAt - a.updatedAt);
}
