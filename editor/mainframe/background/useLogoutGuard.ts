import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useEffect } from 'react';
import {
  closeProject,
  isChangedSince,
  noteOpenWork,
  type OpenWork,
  saveBeforeLeaving,
} from '../project/closeProject';
import { waitForSave } from '../project/saveProject';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';

/** Logging out removes the changes of the user's cloud projects that are only on this computer. */
async function confirmLosingKeptChanges(
  frame: Frame,
  { changesCount, fileMetadata }: OpenWork,
): Promise<boolean> {
  const { authenticatedUser, dialogs } = frame.getServices();
  const { session } = authenticatedUser.store.getState();
  if (!session || !hasService('project')) return true;
  const { cloudAutosaves } = await import('@editor/storage/cloud/CloudProjectAutosaveCache');
  // The user has just chosen not to save these. What a save leaves there couldn't be uploaded.
  const cloudProjectId = (changesCount > 0 && fileMetadata?.fileIdentifier) || '';
  const names = await cloudAutosaves
    .getOtherProjectNames({ userId: session.userId, cloudProjectId })
    .catch((error) => {
      console.error('Unable to look for changes that are only on this computer:', error);
      return [];
    });
  if (names.length === 0) return true;
  return dialogs.showConfirmation({
    level: 'warning',
    title: msg('Some changes are only on this computer'),
    message: msg(
      'These projects have changes or large files that are not in the cloud, and that are lost when you log out: {projects}. To keep the changes, open the projects and save them first. To keep the files, save a copy on this computer.',
      { projects: names.map(escapeMarkdown).join(', ') },
    ),
    confirmButtonLabel: msg('Log out'),
    makeDismissButtonPrimary: true,
  });
}

/**
 * Offers to save what is only on this computer before the user logs out: afterwards, that isn't possible any more. A
 * project of the cloud is closed, since the next user must not see it.
 */
export function useLogoutGuard(frame: Frame): void {
  useEffect(() => {
    const { authenticatedUser } = frame.getServices();
    const isCloudProjectOpen = () =>
      frame.getServices().variant.getStorageProvider().internalName === cloudStorageProviderName &&
      frame.store.getState().currentFileMetadata !== null;
    const mayLogOut = async (): Promise<boolean> => {
      // Afterwards, a copy in the cloud can be open.
      await waitForSave(frame);
      const work = isCloudProjectOpen() ? await saveBeforeLeaving(frame) : noteOpenWork(frame);
      // Asked after the save: that is what keeps files here that can't be uploaded.
      if (!work || !(await confirmLosingKeptChanges(frame, work))) return false;
      // An agent may have gone on meanwhile.
      await waitForSave(frame);
      if (!isCloudProjectOpen()) return true;
      if (isChangedSince(frame, work)) return mayLogOut();
      if (!(await closeProject(frame, work))) return false;
      frame.getServices().preferences.set(framePreferences.hasProjectOpened, false);
      return true;
    };
    authenticatedUser.mayLogOut = mayLogOut;
    return () => {
      authenticatedUser.mayLogOut = null;
    };
  }, [frame]);
}
