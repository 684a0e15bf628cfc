import { type ReactNode, useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { useLazyValue } from '../hooks/useLazyValue';
import { optionalRequire } from '../optionalRequire';
import { firstUpdateCheckDelay, updateCheckInterval } from '../services/fetchDelays';
import { LivePreferencesContext, PreferencesContext } from './PreferencesContext';
import { PreferencesStore } from './PreferencesStore';
import { makePreferencesOperations } from './preferencesOperations';
import { PreferencesStoreContext } from './usePreference';

function checkForUpdates({ download, explicit }: { download: boolean; explicit: boolean }): void {
  optionalRequire('channels')?.send(download ? 'updates-check-and-download' : 'updates-check', { explicit });
}

export function PreferencesProvider({
  disableCheckForUpdates,
  children,
}: {
  disableCheckForUpdates: boolean;
  children: ReactNode;
}) {
  const store = useLazyValue(() => new PreferencesStore());
  const values = useSyncExternalStore(store.subscribe, store.getValues);
  useEffect(() => store.followOtherTabs(), [store]);

  const check = useCallback(
    (options: { forceDownload: boolean; explicit: boolean }) => {
      if (disableCheckForUpdates) return;
      const download = options.forceDownload || store.getValues().autoDownloadUpdates;
      checkForUpdates({ download, explicit: options.explicit });
    },
    [store, disableCheckForUpdates],
  );

  useEffect(() => {
    const checkByItself = () => check({ forceDownload: false, explicit: false });
    const first = setTimeout(checkByItself, firstUpdateCheckDelay);
    const others = setInterval(checkByItself, updateCheckInterval);
    return () => {
      clearTimeout(first);
      clearInterval(others);
    };
  }, [check]);

  const operations = useMemo(
    () => ({
      ...makePreferencesOperations(store),
      checkUpdates: (forceDownload = false) => check({ forceDownload, explicit: true }),
    }),
    [store, check],
  );
  const preferences = useMemo(() => ({ ...operations, values }), [operations, values]);
  const livePreferences = useMemo(
    () => ({
      ...operations,
      get values() {
        return store.getValues();
      },
    }),
    [operations, store],
  );
  return (
    <PreferencesStoreContext value={store}>
      <LivePreferencesContext value={livePreferences}>
        <PreferencesContext value={preferences}>{children}</PreferencesContext>
      </LivePreferencesContext>
    </PreferencesStoreContext>
  );
}
