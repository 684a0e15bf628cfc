import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import { useInstallExtension } from '@editor/extensions/install/useInstallExtension';
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useState } from 'react';
import { isPrivateAsset } from '../assets/assetKinds';
import { useStores } from '../StoresContext';
import { type AssetsInstallation, installAssets } from './installAssets';

/** Installs assets and says why that failed. Null when nothing was added. */
export function useInstallAssets(): {
  install(installation: AssetsInstallation): Promise<AddedObjects | null>;
  isInstalling: boolean;
} {
  const { showAlert } = useAlertDialogs();
  const { onFetchNewlyAddedResources, getStorageProvider } = useResourceManagementProps();
  const services = {
    stores: useStores(),
    extensionStore: useContext(ExtensionStoreContext),
    session: useAuthenticatedUser(({ session }) => session),
    installExtension: useInstallExtension(),
    onFetchNewlyAddedResources,
    ...useExtensions(),
  };
  const [isInstalling, setIsInstalling] = useState(false);

  const install = useStableCallback(async (installation: AssetsInstallation) => {
    const { assetShortHeaders } = installation;
    // Their files are only for the user: other computers get them through the cloud.
    if (
      assetShortHeaders.some(isPrivateAsset) &&
      getStorageProvider().internalName !== cloudStorageProviderName
    ) {
      await showAlert({
        title: msg('Save your project'),
        message: msg(
          'You need to save this project as a cloud project to install this asset. Please save your project and try again.',
        ),
      });
      return null;
    }
    setIsInstalling(true);
    try {
      return await installAssets(services, installation);
    } catch (error) {
      console.error('Error while installing the asset:', error);
      await showAlert({
        title: msg('Could not install the asset'),
        message: msg(
          'There was an error while installing the asset "{0}". Verify your internet connection or try again later.',
          { 0: escapeMarkdown(assetShortHeaders[0]?.name ?? '') },
        ),
      });
      return null;
    } finally {
      setIsInstalling(false);
    }
  });
  return { install, isInstalling };
}
