import { SafeExtractor } from '../SafeExtractor';

const storageKey = 'vn-preferences';

/**
 * The record that was stored, or null when there is none that can be read. Each preference parses its own value, so
 * that one that is damaged can't keep the editor from starting; what this version doesn't know is kept.
 */
export function loadStoredPreferences(): Record<string, unknown> | null {
  try {
    return SafeExtractor.extractObject(JSON.parse(localStorage.getItem(storageKey) ?? 'null'));
  } catch {
    // No storage, or invalid JSON: start from the defaults.
    return null;
  }
}

export function storePreferences(values: object): void {
  try {
    localStorage.setItem(storageKey, JSON.stringify(values));
  } catch (error) {
    console.warn('Unable to persist preferences', error);
  }
}

/** Calls the listener when another tab or window has stored its preferences. Returns an unsubscribe function. */
export function onPreferencesStoredElsewhere(listener: () => void): () => void {
  const onStorage = ({ key }: StorageEvent) => key === storageKey && listener();
  window.addEventListener('storage', onStorage);
  return () => window.removeEventListener('storage', onStorage);
}
