import { shouldFetchResourceWithCredentials } from '@foundation/files/projectResourcesUrls';
import { t } from '@foundation/i18n';

const megabyte = 1024 * 1024;
const largestFileInMegabytes = 512;

/** Rejects with a message for the user, which completes "… can't be loaded: ". */
export async function fetchResourceFile(url: string): Promise<ArrayBuffer> {
  const credentials = shouldFetchResourceWithCredentials(url) ? 'include' : 'same-origin';
  const response = await fetch(url, { credentials }).catch((cause: unknown) => {
    throw new Error(t("the file can't be reached"), { cause });
  });
  const { status } = response;
  if (status === 404) throw new Error(t('the file is missing'));
  if (!response.ok) throw new Error(t("the file can't be read (HTTP status {status})", { status }));
  if (Number(response.headers.get('content-length')) > largestFileInMegabytes * megabyte) {
    void response.body?.cancel();
    throw new Error(t('the file is larger than {size} MB', { size: largestFileInMegabytes }));
  }
  const bytes = await response.arrayBuffer();
  if (bytes.byteLength === 0) throw new Error(t('the file is empty'));
  return bytes;
}

export const fetchResourceText = async (url: string): Promise<string> =>
  new TextDecoder().decode(await fetchResourceFile(url));
