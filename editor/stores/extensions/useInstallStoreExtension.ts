import type { Project } from '@core/library';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import type { InstallReason } from '@editor/extensions/install/installExtensions';
import { confirmReplacement, installStoreExtension } from '@editor/extensions/install/installStoreExtension';
import { useInstallExtension } from '@editor/extensions/install/useInstallExtension';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useCancelableWork } from '@foundation/hooks/useCancelableWork';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { useContext } from 'react';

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
  cancel(): void;
} {
  const store = useContext(ExtensionStoreContext);
  const installExtension = useInstallExtension();
  const { onWillInstallExtension, onExtensionInstalled } = useExtensions();
  const { run, isRunning: isInstalling, cancel } = useCancelableWork();

  const install = useStableCallback(async ({ isConfirmed, ...request }: StoreInstallRequest) => {
    if (!isConfirmed && !confirmReplacement(request.project, request.extensionName)) return false;
    const updateMode = request.reason === 'asset' ? 'safeOnly' : 'all';
    try {
      const isInstalled = await run((signal) =>
        installStoreExtension(
          { store, installExtension, onWillInstallExtension, onExtensionInstalled },
          { ...request, isReinstalled: true, updateMode, signal },
        ),
      );
      return isInstalled ?? false;
    } catch (error) {
      showErrorBox({
        message: t('Unable to download and install the extension and its dependencies.'),
        rawError: error,
        errorId: 'download-extension-error',
      });
      return false;
    }
  });
  return { install, isInstalling, cancel };
}
