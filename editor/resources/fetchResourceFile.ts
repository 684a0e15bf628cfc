import { shouldFetchResourceWithCredentials } from '@foundation/files/projectResourcesUrls';
import { readResponse } from '@foundation/files/readStream';
import { t } from '@foundation/i18n';

/** Rejects with a message for the user, which completes "… can't be loaded: ". */
export async function fetchResourceFile(url: string): Promise<ArrayBuffer> {
  const credentials = shouldFetchResourceWithCredentials(url) ? 'include' : 'same-origin';
  const response = await fetch(url, { credentials }).catch((cause: unknown) => {
    throw new Error(t("the file can't be reached"), { cause });
  });
  const { status } = response;
  if (status === 404) throw new Error(t('the file is missing'));
  if (!response.ok) throw new Error(t("the file can't be read (HTTP status {status})", { status }));
  const file = await readResponse(response);
  if (file.size === 0) throw new Error(t('the file is empty'));
  return file.arrayBuffer();
}

export const fetchResourceText = async (url: string): Promise<string> =>
  new TextDecoder().decode(await fetchResourceFile(url));
