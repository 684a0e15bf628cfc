import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useStoreValue } from '@foundation/Store';
import { useEffect } from 'react';
import type { Frame } from '../state/Frame';

/** In milliseconds: the storage provider knows whether it is time. A longer timer would be late after a sleep. */
const interval = 60_000;

/** The access to files in the cloud ends after a while: renews it for as long as the project is open. */
export function useResourceAccess({ store, getServices }: Frame): void {
  const project = useStoreValue(store, ({ currentProject }) => currentProject);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  useEffect(() => {
    // Whoever isn't logged in any more hears of it when the project is saved.
    if (!project || !userId) return;
    const renew = () => {
      const { currentFileMetadata } = store.getState();
      const { onEnsureCanAccessResources } = getServices().variant.getStorageProviderOperations();
      if (currentFileMetadata) onEnsureCanAccessResources?.(project, currentFileMetadata).catch(() => {});
    };
    // The access has ended with the last login.
    renew();
    const timer = setInterval(renew, interval);
    return () => clearInterval(timer);
  }, [project, userId, store, getServices]);
}
