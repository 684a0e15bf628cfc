/*
 * Installs one extension of the store by name, and asks the user before an extension of the
 * project is overwritten. The registry yields the extension's header,
 * `checkRequiredExtensionsForUpdate` sorts it and its requirements into missing and outdated ones,
 * and the injected `installExtension` gets the result. `installStoreExtension` does not call
 * `confirmReplacement`, so a caller that wants the question has to ask it first.
 */
import type { Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { untilAborted } from '@foundation/async/untilAborted';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { ExtensionSource } from './ExtensionStoreContext';
import type { InstallCallbacks, InstallOptions, InstallReason, UpdateMode } from './installExtensions';
import { checkRequiredExtensionsForUpdate, getExtensionShortHeader } from './requiredExtensions';

interface StoreInstallServices extends InstallCallbacks {
  store: ExtensionSource;
  /** Asks about updates. Resolves to false when nothing may be installed. */
  installExtension(options: InstallOptions): Promise<boolean>;
}

interface StoreInstallation {
  project: Project;
  extensionName: string;
  reason: InstallReason;
  updateMode: UpdateMode;
  /** Installs the store's version over the one that the project has. Otherwise, that one stays if it is up to date. */
  isReinstalled?: boolean;
  signal?: AbortSignal;
}

/** Installs an extension of the store, with those that it requires. Rejects when that fails. */
export async function installStoreExtension(
  { store, installExtension, ...callbacks }: StoreInstallServices,
  { project, extensionName, reason, updateMode, isReinstalled = false, signal }: StoreInstallation,
): Promise<boolean> {
  const extensionShortHeadersByName = await untilAborted(store.getRegistry(), signal);
  // The project can be gone by the time the registry has loaded, and the steps below read it.
  if (!project.isAlive) return false;
  const header = getExtensionShortHeader(extensionShortHeadersByName, extensionName);
  if (!header) throw new Error(`Unable to find extension ${extensionName} in the registry.`);
  const itself = { extensionName, extensionVersion: header.version };
  // Normally the extension is a requirement itself, so it ends up among the missing or the
  // outdated ones. A reinstall leaves it out here, and it only comes in when one of its
  // requirements leads back to it.
  const installation = checkRequiredExtensionsForUpdate({
    project,
    requiredExtensions: [...(isReinstalled ? [] : [itself]), ...(header.requiredExtensions ?? [])],
    extensionShortHeadersByName,
  });
  const missing = installation.missingExtensionShortHeaders;
  // Listing the header as missing is what gets a present extension installed again: if A requires
  // B and the project has both, the list goes from [] to [A]. The check takes its headers from the
  // same registry, so `includes` can compare by identity and A isn't listed twice.
  return installExtension({
    project,
    requiredExtensionInstallation: {
      ...installation,
      missingExtensionShortHeaders:
        isReinstalled && !missing.includes(header) ? [...missing, header] : missing,
    },
    importedSerializedExtensions: [],
    updateMode,
    reason,
    signal,
    ...callbacks,
  });
}

/** Asks before an extension of the project is replaced. */
export function confirmReplacement(project: Project, extensionName: string): boolean {
  // With a free name nothing is replaced, and there would be no extension to look up below.
  if (!project.hasEventsFunctionsExtensionNamed(extensionName)) return true;
  return EditorWindow.showConfirmDialog(
    isExtensionFromStore(project.getEventsFunctionsExtension(extensionName))
      ? t(
          'This extension is already in your project, this will install the latest version. You may have to do some adaptations to make sure your game still works. Do you want to continue?',
        )
      : t(
          'An other extension with the same name is already in your project. Installing this extension will overwrite your current extension. Do you want to continue?',
        ),
    'warning',
  );
}
