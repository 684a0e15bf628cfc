/*
 * Shows the download dialog as a way of saving under another place, and waits until it is done.
 * The dialog's code is loaded when it is first shown.
 */
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { downloadFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { DownloadIcon } from '@ui/icons/icons';
import { Suspense } from 'react';

const DownloadCopyDialog = loadLater(async () => (await import('./DownloadCopyDialog')).DownloadCopyDialog);

/** Gives the user an archive of the project, which itself stays where it is. */
export const DownloadFileStorageProvider: StorageProvider = {
  internalName: downloadFileStorageProviderName,
  name: msg('Download a copy'),
  renderIcon: ({ size }) => <DownloadIcon fontSize={size} />,
  hiddenInOpenDialog: true,
  createOperations: ({ setDialog, closeDialog }) => ({
    async onSaveProjectAs(project) {
      // The promise has no way to fail: the dialog calls onDone after an error as well as after
      // closing.
      await new Promise<void>((resolve) =>
        setDialog(() => (
          <Suspense>
            <DownloadCopyDialog project={project} onDone={resolve} />
          </Suspense>
        )),
      );
      closeDialog();
      // Reported as not saved, so the project keeps its present storage and file.
      return { wasSaved: false, fileMetadata: null };
    },
  }),
};
