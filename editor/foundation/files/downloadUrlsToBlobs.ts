import { runInPool } from '../async/runInPool';
import { truncateText } from '../text/truncateText';
import { getOpenUrl } from './boughtFiles';
import { isFileOfEditor, isFileOfPreview } from './editorSite';
import { fetchFile } from './fetchFile';
import { shouldFetchResourceWithCredentials } from './projectResourcesUrls';
import { readResponse } from './readResponse';

/** Either the blob or the error is set. */
export interface DownloadResult<Item> {
  item: Item;
  blob?: Blob;
  error?: Error;
}

type OnProgress = (done: number, total: number) => void;

const isInlineUrl = (url: string): boolean => /^(data|blob):/.test(url);

/** Exports and copies of a project leave this computer, and other users read what is saved into a shared one. */
function getCredentials(url: string): RequestCredentials {
  if (shouldFetchResourceWithCredentials(url)) return 'include';
  return isInlineUrl(url) || isFileOfEditor(url) ? 'same-origin' : 'omit';
}

/** Tells the hosts that keep statistics what the file is fetched for. */
const withUsage = (url: string): string =>
  isInlineUrl(url) ? url : `${url}${url.includes('?') ? '&' : '?'}vnUsage=export`;

async function downloadToBlob(url: string, signal?: AbortSignal): Promise<Blob> {
  signal?.throwIfAborted();
  // Whoever needs them reads them where they are stored.
  if (!isInlineUrl(url) && isFileOfPreview(url)) throw new Error(`${url} belongs to a preview.`);
  const response = await fetchFile(withUsage(getOpenUrl(url)), { credentials: getCredentials(url), signal });
  if (!response.ok)
    throw new Error(`Error while downloading "${withUsage(url)}" (status: ${response.status})`);
  return readResponse(response);
}

/**
 * Downloads many files. Each container comes back with its result, in the order in which the downloads finish: a
 * failure is a result too.
 */
export async function downloadUrlsToBlobs<Item extends { url: string }>({
  urlContainers,
  readStoredFile,
  onProgress,
  signal,
}: {
  urlContainers: readonly Item[];
  /** Reads what needs no request. Null for all other URLs. */
  readStoredFile?: (url: string) => Promise<Blob> | null;
  onProgress: OnProgress;
  signal?: AbortSignal;
}): Promise<DownloadResult<Item>[]> {
  const results: DownloadResult<Item>[] = [];
  await runInPool(urlContainers, 20, async (item) => {
    const result = await (readStoredFile?.(item.url) ?? downloadToBlob(item.url, signal)).then(
      (blob) => ({ item, blob }),
      (error) => ({ item, error }),
    );
    results.push(result);
    onProgress(results.length - 1, urlContainers.length);
  });
  return results;
}

/** Native source code, which extensions may include, is of no use to a game. */
const isNativeSource = (url: string): boolean =>
  !isInlineUrl(url) && /\.(h|hpp|cpp)$/i.test(url.split('#')[0]!.split('?')[0]!);

/** Like `downloadUrlsToBlobs`, but rejects if any download fails. */
export async function downloadUrlFilesToBlobs({
  urlFiles,
  ...options
}: {
  urlFiles: readonly { url: string; filePath: string }[];
  readStoredFile?: (url: string) => Promise<Blob> | null;
  onProgress: OnProgress;
}): Promise<{ filePath: string; blob: Blob }[]> {
  const urlContainers = urlFiles.filter(({ url }) => !isNativeSource(url));
  const results = await downloadUrlsToBlobs({ urlContainers, ...options });
  const failures = results.filter(({ blob, error }) => error || !blob);
  if (failures.length > 0) {
    const messages = failures.map(({ error }) => error?.message ?? 'Unknown error during download.');
    throw new Error(
      `Could not download ${failures.length} files:\n ${truncateText(messages.join(',\n'), 300)}`,
    );
  }
  return results.map(({ item, blob }) => ({ filePath: item.filePath, blob: blob! }));
}
