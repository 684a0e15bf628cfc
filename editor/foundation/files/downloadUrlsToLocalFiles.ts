import { retryIfFailed } from '../async/retryIfFailed';
import { runInPool } from '../async/runInPool';
import { optionalRequire } from '../optionalRequire';
import { isOwnServer } from '../services/serviceUrls';
import { getOpenUrl } from './boughtFiles';
import { addResourceTokenToUrl } from './projectResourcesUrls';

export interface LocalDownload {
  url: string;
  filePath: string;
}

/** With an error when the download failed. */
export interface LocalDownloadResult<Item> {
  item: Item;
  error?: Error;
}

/** Writes what is at a URL into a file, whose folder must exist. */
export async function downloadToLocalFile(url: string, filePath: string): Promise<void> {
  const channels = optionalRequire('channels');
  if (!channels) throw new Error('Download to local files is not supported.');
  const { href, protocol } = new URL(getOpenUrl(url));
  if (protocol === 'blob:') {
    // Only this page can read it.
    const bytes = await (await fetch(href)).arrayBuffer();
    await channels.invoke('local-file-save-from-arraybuffer', new Uint8Array(bytes), filePath);
  } else
    await retryIfFailed({ times: 2 }, () =>
      channels.invoke('local-file-download', addResourceTokenToUrl(href), filePath, isOwnServer(href)),
    );
}

/**
 * Downloads many files into local ones. Each container comes back with its result, in the order in which the
 * downloads finish.
 */
export async function downloadUrlsToLocalFiles<Item extends LocalDownload>({
  urlContainers,
  onProgress,
  throwIfAnyError,
}: {
  urlContainers: readonly Item[];
  onProgress: (done: number, total: number) => void;
  throwIfAnyError: boolean;
}): Promise<LocalDownloadResult<Item>[]> {
  const results: LocalDownloadResult<Item>[] = [];
  let latestError: Error | null = null;
  await runInPool(urlContainers, 20, async (item) => {
    try {
      await downloadToLocalFile(item.url, item.filePath);
      results.push({ item });
    } catch (problem) {
      console.error(`Error while downloading file ${item.url}:`, problem);
      const reason = problem instanceof Error ? problem.message : String(problem);
      latestError = new Error(`Failed to download file from ${item.url}: ${reason}`);
      results.push({ item, error: latestError });
    }
    onProgress(results.length - 1, urlContainers.length);
  });
  if (throwIfAnyError && latestError) throw latestError;
  return results;
}
