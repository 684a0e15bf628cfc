/*
 * Builds the menu entries that get a resource's file out of the cloud. In a browser there is one,
 * which opens the URL. The desktop program has two, which share one download and differ in how
 * they find the path: a free name in the downloads folder, or the user's choice in a dialog.
 */
import { isFetchableUrl } from '@editor/project/resourceUrls';
import { downloadUrlsToLocalFiles } from '@foundation/files/downloadUrlsToLocalFiles';
import { sanitizeFileName } from '@foundation/files/fileNames';
import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { extname } from 'pathe';
import type { StorageProviderResourceOperations } from '../StorageProvider';

/** Nobody is asked there whether a file may be replaced. */
async function getFreePath(path: string): Promise<string> {
  // Only the desktop entries get here, after `dialog` was found, so Node's modules exist.
  const fs = optionalRequire('fs')!.promises;
  const extension = extname(path);
  const stem = path.slice(0, path.length - extension.length);
  let freePath = path;
  // When `moon.png` and `moon (2).png` exist, the result is `moon (3).png`.
  for (let number = 2; await fs.exists(freePath); number++) freePath = `${stem} (${number})${extension}`;
  return freePath;
}

/** What a resource's context menu offers for its file in the cloud. */
export const getCloudResourceActions: StorageProviderResourceOperations = ({ resource, informUser }) => {
  const url = resource.getFile();
  // Without a URL that can be fetched, there is nothing to open or download.
  if (!isFetchableUrl(url)) return [];
  const dialog = optionalRequire('dialog');
  if (!dialog)
    return [{ label: t('Open resource in browser'), click: () => EditorWindow.openExternalURL(url) }];

  // The name is a part of the project, which can come from anyone.
  const downloadsPath = optionalRequire('path')!.join(
    optionalRequire('info')!.downloadsFolder,
    sanitizeFileName(resource.getName()),
  );
  const download = async (filePath: string) => {
    const [result] = await downloadUrlsToLocalFiles({
      urlContainers: [{ url, filePath }],
      onProgress() {},
      throwIfAnyError: false,
    });
    // With `throwIfAnyError: false`, a failure arrives in the result, so it has to be looked for
    // here.
    if (result?.error) return informUser({ message: t('The resource could not be downloaded. Try again.') });
    informUser({
      message: t('The resource has been downloaded'),
      actionLabel: t('Open folder'),
      onActionClick: () => void optionalRequire('system')!.promises.showItemInFolder(filePath),
    });
  };
  return [
    {
      label: t('Save in the "Downloads" folder'),
      click: async () => download(await getFreePath(downloadsPath)),
    },
    {
      label: t('Save as...'),
      click: async () => {
        // The dialog itself asks before a file is replaced, so the path is used unchanged. Without
        // a path, nothing is downloaded.
        const filePath = await dialog.promises.showSaveDialog({
          defaultPath: downloadsPath,
          properties: ['createDirectory', 'showOverwriteConfirmation'],
        });
        if (filePath) await download(filePath);
      },
    },
  ];
};
