import { setLanguageOnDocument } from '../browser/pageLanguage';
import { makeDefaultPreferences } from './defaultPreferences';
import { LayeredPreferences, type PreferencesOverrides } from './LayeredPreferences';
import type { PreferencesValues } from './PreferencesValues';
import { loadStoredPreferences, onPreferencesStoredElsewhere, storePreferences } from './storedPreferences';

/** The page's single preferences record. Every change is persisted immediately, so that a crash loses none. */
export class PreferencesStore {
  // The interface is in English whatever was chosen.
  readonly #layers = new LayeredPreferences({
    ...(loadStoredPreferences() ?? makeDefaultPreferences()),
    language: 'en',
  });
  readonly #listeners = new Set<() => void>();

  constructor() {
    setLanguageOnDocument('en');
  }

  getValues = (): PreferencesValues => this.#layers.getValues();

  update = (changes: Partial<PreferencesValues> | Record<string, unknown>): void => {
    this.#layers.update(changes);
    storePreferences(this.#layers.getOwnValues());
    this.#notify();
  };

  setOverrides = (overrides: PreferencesOverrides | null): void => {
    this.#layers.setOverrides(overrides);
    this.#notify();
  };

  /**
   * Takes over what other tabs store. The next change here would otherwise undo it, and drop their games from the
   * recent files. Returns a function that stops following.
   */
  followOtherTabs = (): (() => void) =>
    onPreferencesStoredElsewhere(() => {
      this.#layers.setOwnValues({ ...this.#layers.getOwnValues(), ...loadStoredPreferences() });
      this.#notify();
    });

  #notify(): void {
    for (const listener of [...this.#listeners]) listener();
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}
