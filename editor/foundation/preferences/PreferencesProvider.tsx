import { type ReactNode, useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { useLazyValue } from '../hooks/useLazyValue';
import { optionalRequire } from '../optionalRequire';
import { firstUpdateCheckDelay, updateCheckInterval } from '../services/fetchDelays';
import { PreferencesContext } from './PreferencesContext';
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
  const operations = useMemo(() => makePreferencesOperations(store), [store]);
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

  const preferences = useMemo(
    () => ({
      values,
      ...operations,
      checkUpdates: (forceDownload = false) => check({ forceDownload, explicit: true }),
    }),
    [values, operations, check],
  );
  return (
    <PreferencesStoreContext value={store}>
      <PreferencesContext value={preferences}>{children}</PreferencesContext>
    </PreferencesStoreContext>
  );
}
