/** Earlier saves of a project in the cloud, which can be open in place of the latest one. */
import type { CloudProjectVersion } from '@editor/services/project';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { hasChangesToLose } from './closeProject';
import { openFromFileMetadata } from './openProject';

async function mayLeaveVersion(frame: Frame): Promise<boolean> {
  if (!hasChangesToLose(frame)) return true;
  const { dialogs } = frame.getServices();
  if (frame.store.getState().openedVersion)
    return dialogs.showConfirmation({
      level: 'warning',
      title: msg('There are unsaved changes'),
      message: msg('You changed this older version. When you leave it now, these changes are lost.'),
      confirmButtonLabel: msg('Leave without saving'),
      makeDismissButtonPrimary: true,
    });
  await dialogs.showAlert({
    title: msg('There are unsaved changes'),
    message: msg('Save your project before using the version history.'),
  });
  return false;
}

/** Returns whether the version is open. It only becomes the latest one when the user saves it. */
export async function openVersion(frame: Frame, version: CloudProjectVersion): Promise<boolean> {
  const { currentFileMetadata } = frame.store.getState();
  if (!currentFileMetadata || !(await mayLeaveVersion(frame))) return false;
  const project = await openFromFileMetadata(frame, currentFileMetadata, {
    versionId: version.id,
    ignoreAutoSave: true,
    openingMessage: msg('Opening older version...'),
  }).catch((error) => console.error('Error checking out version:', error));
  if (project) frame.store.update({ openedVersion: { version, isRecovered: false } });
  return !!project;
}

export async function openLatestVersion(frame: Frame): Promise<void> {
  const { currentFileMetadata } = frame.store.getState();
  if (!currentFileMetadata || !(await mayLeaveVersion(frame))) return;
  // The error was already shown. The older version stays open then.
  await openFromFileMetadata(frame, currentFileMetadata, {
    ignoreAutoSave: true,
    openingMessage: msg('Opening latest save...'),
  }).catch(() => undefined);
}
