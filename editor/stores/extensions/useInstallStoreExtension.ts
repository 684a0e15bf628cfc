import type { Project } from '@core/library';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import type { InstallReason } from '@editor/extensions/install/installExtensions';
import { confirmReplacement, installStoreExtension } from '@editor/extensions/install/installStoreExtension';
import { useInstallExtension } from '@editor/extensions/install/useInstallExtension';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { useContext, useState } from 'react';

interface StoreInstallRequest {
  project: Project;
  extensionName: string;
  reason: InstallReason;
  /** The user has already agreed to replace the version that the project has. */
  isConfirmed?: boolean;
}

/**
 * Installs the store's version of an extension, and says why that failed. A version that the project has is replaced,
 * after a question. Resolves to whether the store's version is there now.
 */
export function useInstallStoreExtension(): {
  install(request: StoreInstallRequest): Promise<boolean>;
  isInstalling: boolean;
} {
  const store = useContext(ExtensionStoreContext);
  const installExtension = useInstallExtension();
  const { onWillInstallExtension, onExtensionInstalled } = useExtensions();
  const [isInstalling, setIsInstalling] = useState(false);

  const install = useStableCallback(async ({ isConfirmed, ...request }: StoreInstallRequest) => {
    if (!isConfirmed && !confirmReplacement(request.project, request.extensionName)) return false;
    setIsInstalling(true);
    try {
      return await installStoreExtension(
        { store, installExtension, onWillInstallExtension, onExtensionInstalled },
        { ...request, isReinstalled: true, updateMode: request.reason === 'asset' ? 'safeOnly' : 'all' },
      );
    } catch (error) {
      showErrorBox({
        message: t('Unable to download and install the extension and its dependencies.'),
        rawError: error,
        errorId: 'download-extension-error',
      });
      return false;
    } finally {
      setIsInstalling(false);
    }
  });
  return { install, isInstalling };
}
