/** What previewed games save: their pages can't store anything themselves. Each project has its own items. */
import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';

const storeName = 'items';
const database = new IndexedDatabase('varnoth-preview-saves', 1, { [storeName]: {} });

/** In characters, for each project: a game must not fill the disk space that the browser gives the editor. */
const storageLimit = 50_000_000;
/** By project. */
const sizes = new Map<string, { total: number; byKey: Map<string, number> }>();

const ofProject = (owner: string) => IDBKeyRange.bound([owner], [owner, []]);

/** A game starts without its saves where the browser refuses a database. */
export async function readSavedItems(owner: string): Promise<Map<string, string>> {
  const items = new Map<string, string>();
  try {
    await database.run(storeName, 'readonly', (store) => {
      const request = store.openCursor(ofProject(owner));
      request.onsuccess = () => {
        const cursor = request.result;
        if (!cursor) return;
        items.set((cursor.key as string[])[1]!, cursor.value);
        cursor.continue();
      };
      return request;
    });
  } catch (error) {
    console.error("What previews of this game have saved can't be read:", error);
  }
  const byKey = new Map([...items].map(([key, text]) => [key, key.length + text.length]));
  sizes.set(owner, { total: [...byKey.values()].reduce((sum, size) => sum + size, 0), byKey });
  return items;
}

/** Null deletes the item. */
export async function saveItem(owner: string, key: string, text: string | null): Promise<void> {
  const own = sizes.get(owner) ?? { total: 0, byKey: new Map<string, number>() };
  sizes.set(owner, own);
  const size = text === null ? 0 : key.length + text.length;
  const growth = size - (own.byKey.get(key) ?? 0);
  const total = own.total + growth;
  // Two tabs can exceed the limit together. The game can still delete something then.
  if (growth > 0 && total > storageLimit) {
    console.warn('The previewed game wants to save more than it may.');
    return;
  }
  own.total = total;
  if (text === null) own.byKey.delete(key);
  else own.byKey.set(key, size);
  try {
    const path = [owner, key];
    if (text === null) await database.run(storeName, 'readwrite', (store) => store.delete(path));
    else await database.run(storeName, 'readwrite', (store) => store.put(text, path));
  } catch (error) {
    console.error("What the previewed game saves can't be kept:", error);
  }
}
