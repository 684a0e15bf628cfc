/**
 * Previews of the web variant need no server: the page puts their files, and the code of extensions, into IndexedDB, and
 * the service worker answers requests from it.
 */
import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';
import { previewsFolder } from '@foundation/files/editorSite';

const DB_NAME = 'varnoth-browser-sw-preview';
const DB_VERSION = 2;
/** By the path below `previewsFolder`: "/1/preview/index.html". */
export const STORE_NAME = 'files';
/** By the number at the start of the paths: the last heartbeat of the tab that owns it. */
export const INSTANCES_STORE_NAME = 'instances';

export interface BrowserSWPreviewFileRecord {
  bytes: ArrayBuffer;
  contentType: string;
}

export const previewDatabase = new IndexedDatabase(DB_NAME, DB_VERSION, {
  [STORE_NAME]: {},
  [INSTANCES_STORE_NAME]: {},
});

export async function getBrowserSWPreviewFile(path: string): Promise<BrowserSWPreviewFileRecord | null> {
  return (await previewDatabase.run(STORE_NAME, 'readonly', (files) => files.get(path))) ?? null;
}

/** The service worker serves a stored file at this URL followed by its path. */
export const getBrowserSWPreviewRootUrl = (): string => new URL(previewsFolder, window.location.href).href;

/** Reads a stored file by its URL, also where no service worker can. Null for all other URLs. */
export function readStoredPreviewFile(url: string): Promise<Blob> | null {
  const root = getBrowserSWPreviewRootUrl();
  if (!url.startsWith(`${root}/`)) return null;
  return getBrowserSWPreviewFile(url.slice(root.length)).then((file) => {
    if (!file) throw new Error(`There is no file of a preview at ${url}.`);
    return new Blob([file.bytes], { type: file.contentType });
  });
}
