import { createContext } from 'react';
import { makeDefaultPreferences } from './defaultPreferences';
import type { PreferencesValues } from './PreferencesValues';
import { makePreferencesOperations } from './preferencesOperations';

export type Preferences = { values: PreferencesValues } & ReturnType<typeof makePreferencesOperations> & {
    /** An update check that the user asked for. */
    checkUpdates(forceDownload?: boolean): void;
  };

const values = makeDefaultPreferences();

/** Without a provider: the defaults, which nothing changes. */
export const PreferencesContext = createContext<Preferences>({
  values,
  ...makePreferencesOperations({ getValues: () => values, update() {}, setOverrides() {} }),
  checkUpdates() {},
});
