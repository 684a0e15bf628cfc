import { isWebGL2Supported } from '../isWebGL2Supported';
import { SafeExtractor } from '../SafeExtractor';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesValues } from './PreferencesValues';

const storageKey = 'vn-preferences';

const renamedThemes: Record<string, string> = {
  'Varnoth default': 'Classic Light',
  Dark: 'Blue Dark',
  'Varnoth default Dark': 'Vacuum',
  'Varnoth default Light': 'Classic Light',
};

/** The record that was stored, or null when there is none that can be read. */
export function loadStoredPreferences(): PreferencesValues | null {
  try {
    const stored = SafeExtractor.extractObject(JSON.parse(localStorage.getItem(storageKey) ?? 'null'));
    return stored && complete(upgrade(stored));
  } catch {
    // No storage, or a text that isn't JSON: the person begins anew.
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

/** Brings values of earlier versions up to date. */
function upgrade(stored: Record<string, unknown>): Record<string, unknown> {
  const { themeName, showDeprecatedInstructionWarning: warning } = stored;
  const upgraded = { ...stored };
  if (typeof themeName === 'string') upgraded['themeName'] = renamedThemes[themeName] ?? themeName;
  if (typeof warning === 'boolean') upgraded['showDeprecatedInstructionWarning'] = warning ? 'icon' : 'no';
  if (stored['use3DEditor'] === true) upgraded['use3DEditor'] = isWebGL2Supported();
  return upgraded;
}

/**
 * Gives missing values their defaults, and damaged ones too, so that one of them can't keep the editor from starting.
 * Values that this version doesn't know are kept for the version that does.
 */
function complete(stored: Record<string, unknown>): PreferencesValues {
  const defaults = makeDefaultPreferences();
  const damaged = Object.entries(defaults)
    .filter(([key, value]) => !isUsable(stored[key], value))
    .map(([key]) => key);
  return { ...defaults, ...omit(stored, damaged) };
}

/** Whether a stored value has the kind of its default. */
function isUsable(stored: unknown, byDefault: unknown): boolean {
  if (byDefault === null) return stored !== undefined;
  if (Array.isArray(byDefault)) return Array.isArray(stored);
  if (typeof byDefault === 'object') return SafeExtractor.extractObject(stored) !== null;
  return stored === null || typeof stored === typeof byDefault;
}

const omit = (record: Record<string, unknown>, keys: string[]): Record<string, unknown> =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key)));
