/*
 * Loads the file of a resource as bytes or text, and turns a failed request, an error status or an
 * empty file into a translated reason. Files of cloud projects are requested with credentials on
 * any origin, others only on the page's own.
 */
import { extractProjectIdFromProjectResourceUrl } from '@foundation/files/projectResourcesUrls';
import { readResponseBytes } from '@foundation/files/readResponse';
import { t } from '@foundation/i18n';

/** While the computer sleeps, for example, the access to the files of a cloud project ends. */
async function fetchFromCloud(url: string, projectId: string): Promise<Response> {
  const response = await fetch(url, { credentials: 'include' });
  if (response.status !== 403) return response;
  const { renewAccess } = await import('@editor/storage/cloud/cloudFiles');
  // There is one retry at most. If access can't be renewed, the first 403 is returned and reported
  // by its status.
  return (await renewAccess(projectId)) ? fetch(url, { credentials: 'include' }) : response;
}

/** Rejects with a message for the user, which completes "… can't be loaded: ". */
export async function fetchResourceFile(url: string): Promise<ArrayBuffer> {
  const projectId = extractProjectIdFromProjectResourceUrl(url);
  const request = projectId ? fetchFromCloud(url, projectId) : fetch(url, { credentials: 'same-origin' });
  // fetch rejects only when it gets no response. A 404 or 500 resolves, so the status is checked
  // separately below.
  const response = await request.catch((cause: unknown) => {
    throw new Error(t("the file can't be reached"), { cause });
  });
  const { status } = response;
  if (status === 404) throw new Error(t('the file is missing'));
  if (!response.ok) throw new Error(t("the file can't be read (HTTP status {status})", { status }));
  const bytes = await readResponseBytes(response);
  if (bytes.byteLength === 0) throw new Error(t('the file is empty'));
  return bytes;
}

/**
 * Decodes as UTF-8, where invalid bytes become replacement characters instead of an error.
 */
export const fetchResourceText = async (url: string): Promise<string> =>
  new TextDecoder().decode(await fetchResourceFile(url));
