import { createContext, useContext, useSyncExternalStore } from 'react';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesStore } from './PreferencesStore';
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

export function useSetPreference(): <Value>(preference: Preference<Value>, value: Value) => void {
  const { update } = useContext(PreferencesStoreContext);
  return ({ name }, value) => update({ [name]: value });
}
