/*
 * Connects the pages' channels to the transfers. Downloads, saved buffers and archives are
 * requests: the page gets the result or the error as the answer. An upload is an event instead, so
 * its progress and its end go back to the sender as events of their own.
 */
import type { ShellWindow } from '@shell/api';
import { replaceFile } from '../files/replaceFile';
import { sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { archiveFolder } from './archiveFolder';
import type { ReadCookies } from './downloadLocalFile';
import { uploadLocalFile } from './uploadLocalFile';

/**
 * In milliseconds, like `performance.now()`.
 */
const timeBetweenProgressEvents = 300;

/** Moves files between the network, the disk and the memory of the pages, which have neither network nor disk. */
export function registerFileTransfers({ shell, channels, log }: MainProcess): Feature {
  /** Each window can have another user. */
  const readCookiesOf =
    ({ partition }: ShellWindow): ReadCookies =>
    async (url) => {
      // Without cookies the download still goes on, just without a login.
      try {
        return await shell.session.getCookies(url, partition);
      } catch (error) {
        log.error('Error while reading cookies:', error);
        return [];
      }
    };

  channels.handle('local-file-download', async ({ window }, url, outputPath, isOwnServer) => {
    // The query can hold a token.
    log.verbose(`Downloading ${url.replace(/[?#].*$/s, '')} to ${outputPath}`);
    // The program starts sooner without the HTTP client.
    const { downloadLocalFile } = await import('./downloadLocalFile');
    await downloadLocalFile(url, outputPath, readCookiesOf(window), isOwnServer);
    return true as const;
  });

  channels.handle('local-file-save-from-arraybuffer', (_, bytes, outputPath) =>
    replaceFile(outputPath, (file) => file.writeFile(bytes)),
  );

  channels.handle('local-folder-archive', (_, folder, outputPath) => archiveFolder(folder, outputPath));

  channels.on('local-file-upload', async ({ sender }, localFilePath, options) => {
    log.info(`Received event local-file-upload with localFilePath=${localFilePath}`);
    // Lets the first progress through, whatever the clock says.
    let lastProgress = Number.NEGATIVE_INFINITY;
    try {
      await uploadLocalFile(localFilePath, options, (bytesRead, size) => {
        const now = performance.now();
        // After an event at 1000, those at 1100 and 1299 are dropped and one at 1300 is sent. The
        // last progress can be dropped too, so only `local-file-upload-done` tells the end.
        if (now - lastProgress < timeBetweenProgressEvents) return;
        lastProgress = now;
        sendEvent(sender, 'local-file-upload-progress', bytesRead, size);
      });
      log.info('Local file upload successfully done');
      sendEvent(sender, 'local-file-upload-done', null);
    } catch (error) {
      log.info('Local file upload errored', error);
      // The page learns of a failure only here, as the error isn't thrown on.
      sendEvent(sender, 'local-file-upload-done', error as Error);
    }
  });

  return {};
}
