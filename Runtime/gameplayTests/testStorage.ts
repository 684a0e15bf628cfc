/** Tests have a storage of their own, which is empty when each starts: they see no saves of previews or other tests. */
import { getStorageKey, setStorageOwner } from '../engine';

/** Several editor windows may run tests at once. */
const owner = `gameplay-test-${crypto.getRandomValues(new Uint32Array(1))[0]}`;

export function isolateTestStorage(): void {
  setStorageOwner(owner);
  window.addEventListener('pagehide', () => void clearTestStorage());
}

const deleteDatabase = (name: string) =>
  new Promise((resolve) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = resolve;
    request.onerror = resolve;
  });

export async function clearTestStorage(): Promise<void> {
  const isOfTests = (key: string) => key.startsWith(getStorageKey(''));
  try {
    for (const key of Object.keys(localStorage).filter(isOfTests)) localStorage.removeItem(key);
    // The web variant gives each test a page of its own origin, which has no databases.
    if (self.origin === 'null' && location.protocol !== 'file:') return;
    const names = (await indexedDB.databases()).map(({ name = '' }) => name);
    await Promise.all(names.filter(isOfTests).map(deleteDatabase));
  } catch (error) {
    // Browsers may deny frames any storage; then the game has stored nothing either.
    console.warn('The storage of the game could not be cleared:', String(error));
  }
}
