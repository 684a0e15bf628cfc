/*
 * Gives a function that offers an extension update and resolves to whether the user agreed. It
 * doesn't install anything: that is left to the caller. The question is asked only if the update
 * passes the checks on origin, versions, compatibility and breaking changes, and no tutorial is
 * running.
 */
import type { Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { getBreakingChanges } from '@editor/project/extensionVersions';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext } from 'react';
import gt from 'semver/functions/gt';
import valid from 'semver/functions/valid';
import { findInstalledExtension, isCompatible, type ShownExtension } from './ExtensionDetails';

/** Whether an update can break nothing, as far as the store knows. */
function isSafeUpdate(project: Project, extension: ShownExtension): boolean {
  const installed = findInstalledExtension(project, extension.name);
  if (!installed || !isExtensionFromStore(installed)) return false;
  // Both versions are validated before they are compared, because semver's gt throws on a
  // malformed one. From 1.2.0 to 1.3.0 the checks go on; an equal version, an older one or a text
  // like "1.2" ends in false.
  const version = installed.getVersion();
  return (
    !!valid(version) &&
    !!valid(extension.version) &&
    gt(extension.version, version) &&
    isCompatible(extension) &&
    getBreakingChanges(version, extension).length === 0
  );
}

/** Asks whether to update an extension before something of it is used. */
export function useOfferExtensionUpdate(): (project: Project, extension: ShownExtension) => Promise<boolean> {
  const { showConfirmation } = useAlertDialogs();
  // Read while rendering, as hooks require, so the returned function keeps the value of its
  // render.
  const isTutorialRunning = !!useContext(InAppTutorialContext).currentlyRunningInAppTutorial;
  return async (project, extension) => {
    // False also means that there was nothing to offer, so a caller can't tell that from a skipped
    // update.
    if (isTutorialRunning || !isSafeUpdate(project, extension)) return false;
    return showConfirmation({
      title: msg('Extension update'),
      message:
        extension.tier === 'reviewed'
          ? msg(
              'This behavior can be updated with new features and fixes.{0}Do you want to update it now ?',
              { 0: '\n\n' },
            )
          : msg(
              'This behavior can be updated. You may have to do some adaptations to make sure your game still works.{0}Do you want to update it now ?',
              { 0: '\n\n' },
            ),
      confirmButtonLabel: msg('Update the extension'),
      dismissButtonLabel: msg('Skip the update'),
    });
  };
}
