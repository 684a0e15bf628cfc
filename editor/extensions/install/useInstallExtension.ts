/*
 * Hooks that give components functions to install and import extensions. While a component
 * renders, `useInstallServices` gathers the contexts and dialogs that the operations need. The
 * returned callbacks load the module of their operation when they are called, then pass it these
 * services with the caller's options.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstExtensionAchievementId, giveBadge } from '@editor/account/badges';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext } from 'react';
import { EventsFunctionsExtensionsContext } from '../EventsFunctionsExtensionsContext';
import { ExtensionStoreContext } from './ExtensionStoreContext';
import type { ImportOptions } from './importExtension';
import type { InstallOptions, InstallServices } from './installExtensions';

/**
 * Calls hooks itself, so it has to run during the render and not inside the asynchronous
 * callbacks.
 */
function useInstallServices(): InstallServices {
  return {
    extensions: useContext(EventsFunctionsExtensionsContext),
    dialogs: useAlertDialogs(),
    store: useContext(ExtensionStoreContext),
    isTutorialRunning: !!useContext(InAppTutorialContext).currentlyRunningInAppTutorial,
  };
}

// The operations are loaded on first use: the main frame calls these hooks at start-up.

export function useInstallExtension(): (options: InstallOptions) => Promise<boolean> {
  const services = useInstallServices();
  const user = useContext(AuthenticatedUserContext);
  return useStableCallback(async (options: InstallOptions) => {
    // When loading fails, the returned promise rejects before anything is installed.
    const { installExtension } = await import('./installExtensions');
    const isInstalled = await installExtension(services, options);
    // Most assets need none.
    const { missingExtensionShortHeaders } = options.requiredExtensionInstallation;
    // The list was worked out before the install, so what has just been installed still counts as
    // missing. When extensions were only updated it has no entries, and there is no badge.
    if (isInstalled && missingExtensionShortHeaders.length > 0) giveBadge(user, firstExtensionAchievementId);
    return isInstalled;
  });
}

export function useImportExtension(): (options: ImportOptions) => Promise<string[]> {
  const services = useInstallServices();
  return useStableCallback(async (options: ImportOptions) =>
    (await import('./importExtension')).importExtension(services, options),
  );
}
