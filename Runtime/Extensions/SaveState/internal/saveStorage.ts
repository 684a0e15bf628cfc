import { getLocalStorage, getStorageKey } from '@runtime/engine';

export interface StoredSave {
  name: string;
  text: string;
  savedAt: number;
  updatedAt: number;
}

const storeName = 'saves';
const textKeyStart = 'save-state/';

const settle = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** What is used of an `IDBObjectStore`. */
interface SavesStore {
  get(name: string): Promise<StoredSave | undefined>;
  getAll(): Promise<StoredSave[]>;
  put(save: StoredSave): Promise<unknown>;
  delete(name: string): Promise<unknown>;
}

const promiseStore = (store: IDBObjectStore): SavesStore => ({
  get: (name) => settle(store.get(name)),
  getAll: () => settle(store.getAll()),
  put: (save) => settle(store.put(save)),
  delete: (name) => settle(store.delete(name)),
});

/**
 * For pages without databases: previews in a browser, whose storage takes large saves, and pages that may store nothing.
 */
const textStore: SavesStore = {
  async get(name) {
    const text = getLocalStorage().getItem(getStorageKey(textKeyStart + name));
    return text === null ? undefined : JSON.parse(text);
  },
  async getAll() {
    const start = getStorageKey(textKeyStart);
    const keys = Object.keys(getLocalStorage()).filter((key) => key.startsWith(start));
    return keys.map((key) => JSON.parse(getLocalStorage().getItem(key)!));
  },
  put: async (save) =>
    getLocalStorage().setItem(getStorageKey(textKeyStart + save.name), JSON.stringify(save)),
  delete: async (name) => getLocalStorage().removeItem(getStorageKey(textKeyStart + name)),
};

function openDatabase(): IDBOpenDBRequest | null {
  try {
    return indexedDB.open(getStorageKey('save-states'));
  } catch (error) {
    if (error instanceof DOMException && error.name === 'SecurityError') return null;
    throw error;
  }
}

/** Resolves once the transaction is on the disk. */
async function withStore<Result>(
  mode: IDBTransactionMode,
  use: (store: SavesStore) => Promise<Result>,
): Promise<Result> {
  const opening = openDatabase();
  if (!opening) return use(textStore);
  opening.onupgradeneeded = () => opening.result.createObjectStore(storeName, { keyPath: 'name' });
  const database = await settle(opening);
  try {
    const transaction = database.transaction(storeName, mode, { durability: 'strict' });
    const completed = new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = () => reject(transaction.error);
    });
    const [result] = await Promise.all([use(promiseStore(transaction.objectStore(storeName))), completed]);
    return result;
  } finally {
    database.close();
  }
}

export const findSave = (name: string): Promise<StoredSave | undefined> =>
  withStore('readonly', (store) => store.get(name));

export async function readSave(name: string): Promise<string> {
  const save = await findSave(name);
  if (!save) throw new Error(`there is no save "${name}"`);
  return save.text;
}

export const writeSave = (name: string, text: string): Promise<unknown> =>
  withStore('readwrite', async (store) => {
    const old = await store.get(name);
    const now = Date.now();
    return store.put({ name, text, savedAt: old?.savedAt ?? now, updatedAt: now });
  });

export const deleteSave = (name: string): Promise<unknown> =>
  withStore('readwrite', (store) => store.delete(name));

/** The most recent first. */
export async function listSaves(): Promise<Omit<StoredSave, 'text'>[]> {
  const saves = await withStore('readonly', (store) => store.getAll());
  return saves.map(({ text: _, ...save }) => save).sort((a, b) => b.updatedAt - a.updatedAt);
}
