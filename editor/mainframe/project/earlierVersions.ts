/** Earlier saves of a project in the cloud, which can be open in place of the latest one. */
import type { CloudProjectVersion } from '@editor/services/project';
import { msg } from '@foundation/i18n';
import type { Frame } from '../state/Frame';
import { hasChangesToLose, noteOpenWork, type OpenWork } from './closeProject';
import { reopenProject } from './openProject';

async function askToLeaveVersion(frame: Frame): Promise<OpenWork | null> {
  const work = noteOpenWork(frame);
  if (!hasChangesToLose(frame)) return work;
  const { dialogs } = frame.getServices();
  if (frame.store.getState().openedVersion) {
    const isConfirmed = await dialogs.showConfirmation({
      level: 'warning',
      title: msg('There are unsaved changes'),
      message: msg('You changed this older version. When you leave it now, these changes are lost.'),
      confirmButtonLabel: msg('Leave without saving'),
      makeDismissButtonPrimary: true,
    });
    return isConfirmed ? work : null;
  }
  await dialogs.showAlert({
    title: msg('There are unsaved changes'),
    message: msg('Save your project before using the version history.'),
  });
  return null;
}

/** Returns whether the version is open. It only becomes the latest one when the user saves it. */
export async function openVersion(frame: Frame, version: CloudProjectVersion): Promise<boolean> {
  const project = await reopenProject(frame, {
    askToLeave: askToLeaveVersion,
    versionId: version.id,
    openingMessage: msg('Opening older version...'),
  });
  if (project) frame.store.update({ openedVersion: { version, isRecovered: false } });
  return !!project;
}

export async function openLatestVersion(frame: Frame): Promise<void> {
  await reopenProject(frame, {
    askToLeave: askToLeaveVersion,
    openingMessage: msg('Opening latest save...'),
  });
}
