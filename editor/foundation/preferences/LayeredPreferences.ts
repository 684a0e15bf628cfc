import type { PreferencesValues, ShortcutMap } from './PreferencesValues';

/** What a project sets while it is open. */
export interface PreferencesOverrides {
  values: Partial<Omit<PreferencesValues, 'userShortcutMap'>>;
  shortcuts: ShortcutMap;
}

const noOverrides: PreferencesOverrides = { values: {}, shortcuts: {} };

const omitKeys = <Entries extends object>(entries: Entries, isOmitted: (key: string) => boolean): Entries =>
  Object.fromEntries(Object.entries(entries).filter(([key]) => !isOmitted(key))) as Entries;

/** The user's own preferences, covered by the overrides of the open project, which never become the user's. */
export class LayeredPreferences {
  #own: PreferencesValues;
  #overrides = noOverrides;
  #values: PreferencesValues;

  constructor(own: PreferencesValues) {
    this.#own = own;
    this.#values = own;
  }

  getValues = (): PreferencesValues => this.#values;
  getOwnValues = (): PreferencesValues => this.#own;

  setOwnValues(own: PreferencesValues): void {
    this.#own = own;
    this.#cover();
  }

  /** What the user changes is the user's from then on, and the project no longer overrides it. */
  update = ({ userShortcutMap, ...changes }: Partial<PreferencesValues>): void => {
    const { values, shortcuts } = this.#overrides;
    const own = { ...this.#own, ...changes };
    let keptShortcuts = shortcuts;
    if (userShortcutMap) {
      const all: Record<string, string> = userShortcutMap;
      keptShortcuts = omitKeys(shortcuts, (name) => all[name] !== (shortcuts as typeof all)[name]);
      const isCovered = (name: string) => name in keptShortcuts;
      own.userShortcutMap = {
        ...omitKeys(userShortcutMap, isCovered),
        ...omitKeys(this.#own.userShortcutMap, (name) => !isCovered(name)),
      };
    }
    this.#own = own;
    this.setOverrides({ values: omitKeys(values, (key) => key in changes), shortcuts: keptShortcuts });
  };

  /** Null when the project is closed. */
  setOverrides = (overrides: PreferencesOverrides | null): void => {
    this.#overrides = overrides ?? noOverrides;
    this.#cover();
  };

  #cover(): void {
    const { values, shortcuts } = this.#overrides;
    const former = this.#values.userShortcutMap;
    const merged = { ...this.#own.userShortcutMap, ...shortcuts };
    // All buttons with a shortcut render again when the map is another one.
    const userShortcutMap = JSON.stringify(merged) === JSON.stringify(former) ? former : merged;
    this.#values = { ...this.#own, ...values, userShortcutMap };
  }
}
