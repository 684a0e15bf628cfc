/*
 * Makes installations available to components: it collects the services from contexts and hooks,
 * runs an installation as cancelable work and turns a rejection into an alert.
 * `useAssetInstallation` accepts any install function and wraps it with the storage check and the
 * error handling; `useInstallAssets` is that hook applied to `installAssets`. Results pass through
 * unchanged, while a refused or failed installation ends as null, so callers needn't catch
 * installation errors.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import { useInstallExtension } from '@editor/extensions/install/useInstallExtension';
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import type { AssetShortHeader } from '@editor/services/asset';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useCancelableWork } from '@foundation/hooks/useCancelableWork';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { AlertOptions } from '@ui/dialogs/AlertDialogContext';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext } from 'react';
import { isPrivateAsset } from '../assets/assetKinds';
import { stores } from '../stores';
import { type AssetInstallServices, type AssetsInstallation, installAssets } from './installAssets';

/** Tells the user that assets couldn't be installed. Of several, it isn't known which one was to blame. */
export const getInstallFailure = (
  [first, ...others]: readonly AssetShortHeader[],
  error: unknown,
): AlertOptions =>
  others.length > 0
    ? failureAlert(
        msg('Could not install the assets'),
        error,
        msg('There was an error while installing the assets.'),
      )
    : failureAlert(
        msg('Could not install the asset'),
        error,
        msg('There was an error while installing the asset "{0}".', { 0: escapeMarkdown(first?.name ?? '') }),
      );

/** What installations need of the editor, for components. */
const useAssetInstallServices = (): AssetInstallServices => ({
  stores,
  extensionStore: useContext(ExtensionStoreContext),
  session: useAuthenticatedUser(({ session }) => session),
  installExtension: useInstallExtension(),
  onFetchNewlyAddedResources: useResourceManagementProps().onFetchNewlyAddedResources,
  ...useExtensions(),
});

/**
 * Runs an installation, and says why it is impossible or failed. Returns null then, and when the installation does.
 */
export function useAssetInstallation(getFailure = getInstallFailure): {
  /**
   * `assets` serves the storage check and the failure message only. What gets installed is up to
   * `install`, so both must be about the same assets.
   */
  run<Result>(
    assets: readonly AssetShortHeader[],
    install: (services: AssetInstallServices) => Promise<Result | null>,
  ): Promise<Result | null>;
  isInstalling: boolean;
  cancel(): void;
} {
  const { showAlert } = useAlertDialogs();
  const { getStorageProvider } = useResourceManagementProps();
  const services = useAssetInstallServices();
  const { run: runCancelable, isRunning: isInstalling, cancel } = useCancelableWork();

  const run = useStableCallback(
    async <Result>(
      assets: readonly AssetShortHeader[],
      install: (services: AssetInstallServices) => Promise<Result | null>,
    ) => {
      // Their files are only for the user: other computers get them through the cloud.
      if (assets.some(isPrivateAsset) && getStorageProvider().internalName !== cloudStorageProviderName) {
        // One private asset among several is enough to stop them all, before `install` is called
        // and thus before anything is downloaded.
        await showAlert({
          title: msg('Save your project'),
          message: msg(
            'You need to save this project as a cloud project to install this asset. Please save your project and try again.',
          ),
        });
        return null;
      }
      try {
        // The `await` keeps a rejection inside this `try`; returning the bare promise would bypass
        // the alert. The signal comes after the spread so that it wins over one in `services`, and
        // it is what `fetchAssets` checks before each download.
        return await runCancelable((signal) => install({ ...services, signal }));
      } catch (error) {
        console.error('Error while installing the asset:', error);
        await showAlert(getFailure(assets, error));
        // Null doesn't prove that the project is unchanged: `installAssets` also throws after
        // adding what it could. With two assets of which one has no object, the other's objects
        // are in the project by now.
        return null;
      }
    },
  );
  return { run, isInstalling, cancel };
}

/** Adds assets to a scene. Null when nothing was added. */
export function useInstallAssets(): {
  install(installation: AssetsInstallation): Promise<AddedObjects | null>;
  isInstalling: boolean;
  cancel(): void;
} {
  const { run, ...state } = useAssetInstallation();
  // The headers are used twice: `run` checks them and names them in a failure, and `installAssets`
  // loads them from the installation. With one header the alert contains its name, with two it
  // speaks of the assets in general.
  const install = (installation: AssetsInstallation) =>
    run(installation.assetShortHeaders, (services) => installAssets(services, installation));
  // `state` holds what is left of the hook's result without `run`, so components can start
  // installations only through `install`.
  return { install, ...state };
}
