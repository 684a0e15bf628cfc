import { type ReactNode, useLayoutEffect } from 'react';
import { useLazyValue } from '../hooks/useLazyValue';
import { PreferencesStore } from './PreferencesStore';
import { loadStoredPreferences, onPreferencesStoredElsewhere, storePreferences } from './storedPreferences';
import { PreferencesContext } from './usePreference';

/** The preferences of this page, which are stored in the browser. */
export function PreferencesProvider({ children }: { children: ReactNode }) {
  const store = useLazyValue(() => new PreferencesStore(loadStoredPreferences() ?? {}, storePreferences));
  // Before the effects of the content, which may set others.
  useLayoutEffect(() => {
    const takeOver = () => store.takeOver(loadStoredPreferences() ?? {});
    // The first render takes a while, in which another tab may have stored some.
    takeOver();
    return onPreferencesStoredElsewhere(takeOver);
  }, [store]);
  return <PreferencesContext value={store}>{children}</PreferencesContext>;
}
