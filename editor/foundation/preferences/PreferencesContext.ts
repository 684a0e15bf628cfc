import { createContext } from 'react';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesValues } from './PreferencesValues';
import { makePreferencesOperations } from './preferencesOperations';

export type Preferences = { values: PreferencesValues } & ReturnType<typeof makePreferencesOperations> & {
    /** An update check that the user asked for. */
    checkUpdates(forceDownload?: boolean): void;
  };

const values = makeDefaultPreferences();

const defaults: Preferences = {
  values,
  ...makePreferencesOperations({ getValues: () => values, update() {}, setOverrides() {} }),
  checkUpdates() {},
};

/** Without a provider: the defaults, which nothing changes. Renders its users again after every change. */
export const PreferencesContext = createContext(defaults);

/** For operations: an object that stays the same, and whose `values` are always the present ones. */
export const LivePreferencesContext = createContext(defaults);
