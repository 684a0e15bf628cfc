import { SafeExtractor } from '../SafeExtractor';
import { makeDefaultPreferences } from './defaultPreferences';
import { getTrustKey } from './getTrustKey';
import type { PreferencesValues } from './PreferencesValues';
import { isUsable } from './preference';

const storageKey = 'vn-preferences';

const renamedThemes: Record<string, string> = {
  'Varnoth default': 'Classic Light',
  Dark: 'Blue Dark',
  'Varnoth default Dark': 'Vacuum',
  'Varnoth default Light': 'Classic Light',
};

/** The record that was stored, or null when there is none that can be read. */
export function loadStoredPreferences(): PreferencesValues | null {
  const stored = readStoredRecord();
  return stored && complete(upgrade(stored));
}

/** Only the name, for early startup. */
export function loadStoredThemeName(): string | null {
  const stored = readStoredRecord();
  return stored && SafeExtractor.extractStringProperty(upgrade(stored), 'themeName');
}

function readStoredRecord(): Record<string, unknown> | null {
  try {
    return SafeExtractor.extractObject(JSON.parse(localStorage.getItem(storageKey) ?? 'null'));
  } catch {
    // No storage, or invalid JSON: start from the defaults.
    return null;
  }
}

export function storePreferences(values: PreferencesValues): void {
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

/** Migrates values from earlier versions. */
function upgrade(stored: Record<string, unknown>): Record<string, unknown> {
  const { themeName } = stored;
  return typeof themeName === 'string'
    ? { ...stored, themeName: renamedThemes[themeName] ?? themeName }
    : stored;
}

/**
 * Replaces missing and damaged values with their defaults, so that one of them can't keep the editor from starting.
 * Values that this version doesn't know are kept for the version that does.
 */
function complete(stored: Record<string, unknown>): PreferencesValues {
  const defaults = makeDefaultPreferences();
  const damaged = Object.entries(defaults)
    .filter(([key, value]) => !isUsable(stored[key], value))
    .map(([key]) => key);
  const values: PreferencesValues = { ...defaults, ...omit(stored, damaged) };
  const recentProjectFiles = values.recentProjectFiles.filter(isRecentFile);
  const shortcuts = Object.entries(values.userShortcutMap).filter(([, keys]) => typeof keys === 'string');
  return {
    ...values,
    // These two are read on every start.
    recentProjectFiles,
    userShortcutMap: Object.fromEntries(shortcuts),
    // Earlier versions ran every project that was opened.
    trustedProjects: stored['trustedProjects']
      ? values.trustedProjects
      : Object.fromEntries(recentProjectFiles.map(({ fileMetadata }) => [getTrustKey(fileMetadata), 'game'])),
  };
}

function isRecentFile(entry: unknown): boolean {
  const { fileMetadata, storageProviderName } = SafeExtractor.extractObject(entry) ?? {};
  const { fileIdentifier, lastModifiedDate } = SafeExtractor.extractObject(fileMetadata) ?? {};
  return (
    typeof fileIdentifier === 'string' &&
    typeof (lastModifiedDate ?? 0) === 'number' &&
    typeof storageProviderName === 'string'
  );
}

const omit = (record: Record<string, unknown>, keys: string[]): Record<string, unknown> =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key)));
