import { getFileUrl } from '@foundation/desktopBridge';

/**
 * The JSON of a result that leaves the page. The URLs of local files, which error messages may quote, hold the secret of
 * the page's connection to the main process: they become plain paths.
 */
export function toResultJson(value: unknown, indentation?: number): string {
  const json = JSON.stringify(value, null, indentation);
  const rootUrl = getFileUrl('/');
  return rootUrl === '/' ? json : json.replaceAll(rootUrl, '/');
}
