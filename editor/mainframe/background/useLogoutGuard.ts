import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { useEffect } from 'react';
import { saveBeforeLeaving } from '../project/closeProject';
import type { Frame } from '../state/Frame';

/** Offers to save a project in the cloud before the user logs out: afterwards, that isn't possible any more. */
export function useLogoutGuard(frame: Frame): void {
  useEffect(() => {
    const { authenticatedUser } = frame.getServices();
    authenticatedUser.mayLogOut = async () => {
      const { internalName } = frame.getServices().variant.getStorageProvider();
      return internalName !== cloudStorageProviderName || saveBeforeLeaving(frame);
    };
    return () => {
      authenticatedUser.mayLogOut = null;
    };
  }, [frame]);
}
