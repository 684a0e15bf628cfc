import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useEffect } from 'react';
import { askToCloseProject } from '../project/closeProject';
import type { Frame } from '../state/Frame';

/** Logging out removes the changes of the user's cloud projects that are only on this computer. */
async function confirmLosingKeptChanges(frame: Frame, openProjectId: string): Promise<boolean> {
  const { authenticatedUser, dialogs } = frame.getServices();
  const { session } = authenticatedUser.store.getState();
  if (!session || !hasService('project')) return true;
  const { cloudAutosaves } = await import('@editor/storage/cloud/CloudProjectAutosaveCache');
  const names = await cloudAutosaves
    .getOtherProjectNames({ userId: session.userId, cloudProjectId: openProjectId })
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
    authenticatedUser.mayLogOut = async () => {
      const getOpenProjectId = () => {
        const { internalName } = frame.getServices().variant.getStorageProvider();
        const { currentFileMetadata } = frame.store.getState();
        return (internalName === cloudStorageProviderName && currentFileMetadata?.fileIdentifier) || '';
      };
      if (!(await confirmLosingKeptChanges(frame, getOpenProjectId()))) return false;
      return getOpenProjectId() === '' || askToCloseProject(frame);
    };
    return () => {
      authenticatedUser.mayLogOut = null;
    };
  }, [frame]);
}
