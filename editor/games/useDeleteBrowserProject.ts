/*
 * Removes a browser project in two places: the database that holds it and the list of recent
 * files. The hook returns a function that asks first, then deletes, and shows an alert if that
 * fails.
 */
import { deleteBrowserProject } from '@editor/storage/browserProjectsDatabase';
import { removeRecentProjectFile } from '@editor/storage/preferences';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';

/** Deletes a project that is stored in the browser, once the user has confirmed it. Never rejects: it tells the user. */
export function useDeleteBrowserProject() {
  const preferences = usePreferences();
  const { showAlert, showConfirmation } = useAlertDialogs();

  return async (
    file: FileMetadataAndStorageProviderName,
    { skipConfirmation = false } = {},
  ): Promise<void> => {
    const { fileIdentifier, name: storedName } = file.fileMetadata;
    // The name goes into messages where Markdown characters in it would change the formatting. A
    // project without a name is shown by its identifier.
    const name = escapeMarkdown(storedName || fileIdentifier);
    // With skipConfirmation the dialog isn't opened at all, so the caller must have asked already.
    const isConfirmed =
      skipConfirmation ||
      (await showConfirmation({
        level: 'warning',
        title: msg('Delete game'),
        message: msg('"{name}" will be deleted from this browser. This can\'t be undone.', { name }),
        confirmButtonLabel: msg('Delete'),
      }));
    if (!isConfirmed) return;
    try {
      // The database comes first: if it throws, the line that removes the recent file isn't
      // reached.
      await deleteBrowserProject(fileIdentifier);
      removeRecentProjectFile(preferences, file);
    } catch (error) {
      // The entry stays: it is the only way to reach the project.
      console.error('Unable to delete the browser project:', error);
      await showAlert(
        failureAlert(
          msg('Unable to delete the game'),
          error,
          msg('"{name}" is still saved in this browser. Please try again.', { name }),
        ),
      );
    }
  };
}
