import { type Preference, readPreference } from './preference';
import { type ShortcutMap, shortcutPreferences } from './shortcuts';

type Values = Readonly<Record<string, unknown>>;

/** What a project sets while it is open. */
export interface PreferencesOverrides {
  values: Values;
  shortcuts: ShortcutMap;
}

/** The preferences, for operations: an object that stays the same, and always gives the present values. */
export interface Preferences {
  get<Value>(preference: Preference<Value>): Value;
  set<Value>(preference: Preference<Value>, value: Value): void;
  /** Sets one entry of a preference that is a record. Undefined removes it. */
  setEntry<Value>(
    preference: Preference<Readonly<Record<string, Value>>>,
    key: string,
    value: Value | undefined,
  ): void;
  /** What the open project sets: it covers the user's own preferences until null is passed, and isn't stored. */
  setProjectOverrides(overrides: PreferencesOverrides | null): void;
  /** The stored record. Its identity changes with every preference. */
  getValues(): Values;
  /** Returns a function that unsubscribes. */
  subscribe(listener: () => void): () => void;
}

const noOverrides: PreferencesOverrides = { values: {}, shortcuts: {} };
const { userShortcutMap } = shortcutPreferences;

const omitKeys = <Value>(
  entries: Readonly<Record<string, Value>>,
  isOmitted: (key: string) => boolean,
): Record<string, Value> =>
  Object.fromEntries(Object.entries(entries).filter(([key]) => !isOmitted(key))) as Record<string, Value>;

/** The user's own preferences, covered by the overrides of the open project, which never become the user's. */
export class PreferencesStore implements Preferences {
  #own: Values;
  #overrides = noOverrides;
  #values: Values;
  readonly #persist: (own: Values) => void;
  readonly #listeners = new Set<() => void>();

  /** `persist` is called with each change, so that a crash loses none. */
  constructor(own: Values = {}, persist: (own: Values) => void = () => {}) {
    this.#own = own;
    this.#values = own;
    this.#persist = persist;
  }

  getValues = (): Values => this.#values;
  get = <Value>(preference: Preference<Value>): Value => readPreference(this.#values, preference);

  /** What the user changes is the user's from then on, and the project no longer overrides it. */
  set = <Value>({ name }: Preference<Value>, value: Value): void => {
    const { values, shortcuts } = this.#overrides;
    if (name === userShortcutMap.name) this.#setShortcuts(value as ShortcutMap);
    else {
      this.#own = { ...this.#own, [name]: value };
      this.#overrides = { values: omitKeys(values, (key) => key === name), shortcuts };
    }
    this.#persist(this.#own);
    this.#update();
  };

  #setShortcuts(all: ShortcutMap): void {
    const { values, shortcuts } = this.#overrides;
    const kept = omitKeys(shortcuts, (name) => all[name] !== shortcuts[name]);
    const isCovered = (name: string) => name in kept;
    this.#own = {
      ...this.#own,
      [userShortcutMap.name]: {
        ...omitKeys(all, isCovered),
        ...omitKeys(readPreference(this.#own, userShortcutMap), (name) => !isCovered(name)),
      },
    };
    this.#overrides = { values, shortcuts: kept };
  }

  setEntry = <Value>(
    preference: Preference<Readonly<Record<string, Value>>>,
    key: string,
    value: Value | undefined,
  ): void => {
    const others = omitKeys(this.get(preference), (name) => name === key);
    this.set(preference, value === undefined ? others : { ...others, [key]: value });
  };

  setProjectOverrides = (overrides: PreferencesOverrides | null): void => {
    this.#overrides = overrides ?? noOverrides;
    this.#update();
  };

  /** Takes over what another tab has stored. The next change here would otherwise undo it. */
  takeOver = (stored: Values): void => {
    if (JSON.stringify(stored) === JSON.stringify(this.#own)) return;
    this.#own = { ...this.#own, ...stored };
    this.#update();
  };

  #update(): void {
    const { values, shortcuts } = this.#overrides;
    const former = readPreference(this.#values, userShortcutMap);
    const merged = { ...readPreference(this.#own, userShortcutMap), ...shortcuts };
    // All buttons with a shortcut render again when the map is another one.
    const isSame = JSON.stringify(merged) === JSON.stringify(former);
    const { name } = userShortcutMap;
    this.#values = { ...this.#own, ...values, [name]: isSame ? this.#values[name] : merged };
    for (const listener of [...this.#listeners]) listener();
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}
