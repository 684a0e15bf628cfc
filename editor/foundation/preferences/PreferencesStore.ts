import { setLanguageOnDocument } from '../browser/pageLanguage';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesValues } from './PreferencesValues';
import { loadStoredPreferences, onPreferencesStoredElsewhere, storePreferences } from './storedPreferences';

/** The page's single preferences record. Every change is persisted immediately, so that a crash loses none. */
export class PreferencesStore {
  // The interface is in English whatever was chosen.
  #values: PreferencesValues = { ...(loadStoredPreferences() ?? makeDefaultPreferences()), language: 'en' };
  readonly #listeners = new Set<() => void>();

  constructor() {
    setLanguageOnDocument('en');
  }

  getValues = (): PreferencesValues => this.#values;

  update = (changes: Partial<PreferencesValues>): void => {
    const values = { ...this.#values, ...changes };
    storePreferences(values);
    this.#setValues(values);
  };

  /**
   * Takes over what other tabs store. The next change here would otherwise undo it, and drop their games from the
   * recent files. Returns a function that stops following.
   */
  followOtherTabs = (): (() => void) =>
    onPreferencesStoredElsewhere(() => this.#setValues({ ...this.#values, ...loadStoredPreferences() }));

  #setValues(values: PreferencesValues): void {
    this.#values = values;
    for (const listener of [...this.#listeners]) listener();
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}
