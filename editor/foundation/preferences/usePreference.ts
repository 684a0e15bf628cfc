import { createContext, useContext, useSyncExternalStore } from 'react';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesStore } from './PreferencesStore';
import type { PreferencesValues } from './PreferencesValues';
import { type Preference, readPreference } from './preference';

const defaults = makeDefaultPreferences();

/** The record of the page. Its identity never changes, so nothing renders for the preferences of others. */
export const PreferencesStoreContext = createContext<
  Pick<PreferencesStore, 'getValues' | 'update' | 'subscribe'>
>({
  getValues: () => defaults,
  update() {},
  subscribe: () => () => {},
});

/** Renders the component again when this preference changes, and for no other. */
export function usePreference<Value>(preference: Preference<Value>): Value {
  const { getValues, subscribe } = useContext(PreferencesStoreContext);
  return useSyncExternalStore(subscribe, () => readPreference(getValues(), preference));
}

/** The same for what no subsystem declares. `select` returns a part of the record, and no new object. */
export function usePreferencesValue<Value>(select: (values: PreferencesValues) => Value): Value {
  const { getValues, subscribe } = useContext(PreferencesStoreContext);
  return useSyncExternalStore(subscribe, () => select(getValues()));
}

export function useSetPreference(): <Value>(preference: Preference<Value>, value: Value) => void {
  const { update } = useContext(PreferencesStoreContext);
  return ({ name }, value) => update({ [name]: value });
}
