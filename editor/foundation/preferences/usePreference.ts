import { createContext, useContext, useSyncExternalStore } from 'react';
import { type Preferences, PreferencesStore } from './PreferencesStore';
import type { Preference } from './preference';

/** Its value never changes, so nothing renders for the preferences of others. */
export const PreferencesContext = createContext<Preferences>(new PreferencesStore());

export const usePreferences = (): Preferences => useContext(PreferencesContext);

/** Renders the component again when this preference changes, and for no other. */
export function usePreference<Value>(preference: Preference<Value>): Value {
  const { get, subscribe } = usePreferences();
  return useSyncExternalStore(subscribe, () => get(preference));
}

/** For the preferences dialog: renders it again when any preference changes. */
export function useAllPreferences(): Preferences {
  const preferences = usePreferences();
  useSyncExternalStore(preferences.subscribe, preferences.getValues);
  return preferences;
}
