/** What a game may keep, in characters. A browser's own `localStorage` takes 5 million. */
const storageLimit = 50_000_000;

/** Does what `localStorage` does, for a page that has none. `save` learns of every change: null for a deletion. */
export function makeStorage(
  stored: ReadonlyMap<string, string>,
  save: (key: string, text: string | null) => void,
): Storage {
  const items = new Map(stored);
  const sizeOf = (key: string, text: string | undefined) =>
    text === undefined ? 0 : key.length + text.length;
  let size = 0;
  for (const [key, text] of items) size += sizeOf(key, text);

  const set = (key: string, text: string): void => {
    const newSize = size - sizeOf(key, items.get(key)) + sizeOf(key, text);
    if (newSize > storageLimit)
      throw new DOMException(`"${key}" exceeds the quota of the storage.`, 'QuotaExceededError');
    size = newSize;
    items.set(key, text);
    save(key, text);
  };
  const remove = (key: string): void => {
    size -= sizeOf(key, items.get(key));
    if (items.delete(key)) save(key, null);
  };
  const methods = new Map<string | symbol, unknown>([
    ['key', (index: number) => [...items.keys()][index] ?? null],
    ['getItem', (key: unknown) => items.get(String(key)) ?? null],
    ['setItem', (key: unknown, text: unknown) => set(String(key), String(text))],
    ['removeItem', (key: unknown) => remove(String(key))],
    ['clear', () => [...items.keys()].forEach(remove)],
  ]);

  // Code may also use the items as properties, and list them with `Object.keys`.
  return new Proxy({} as Storage, {
    get: (_, key) => (key === 'length' ? items.size : (methods.get(key) ?? items.get(String(key)))),
    set: (_, key, text) => {
      set(String(key), String(text));
      return true;
    },
    deleteProperty: (_, key) => {
      remove(String(key));
      return true;
    },
    has: (_, key) => methods.has(key) || items.has(String(key)),
    ownKeys: () => [...items.keys()],
    getOwnPropertyDescriptor: (_, key) => {
      const value = items.get(String(key));
      return value === undefined ? value : { value, enumerable: true, configurable: true, writable: true };
    },
  });
}
