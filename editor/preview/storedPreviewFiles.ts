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

let ownInstance: string | null = null;

/** Says which number this tab has. */
export function setBrowserSWPreviewInstance(instance: string): void {
  ownInstance = instance;
}

/** The path in the storage of something that belongs to this tab. */
export function getBrowserSWPreviewInstancePath(path: string): string {
  if (ownInstance === null)
    throw new Error(
      'Browser SW preview instance not initialised. Call ensureBrowserSWPreviewSession() first.',
    );
  return `/${ownInstance}/${path}`;
}

/** The service worker serves a stored file at this URL followed by its path. */
export const getBrowserSWPreviewRootUrl = (): string => new URL(previewsFolder, window.location.href).href;

async function readOwnFile(path: string): Promise<Blob> {
  // Projects can name any URL, and other tabs have the code of other projects there.
  if (!path.startsWith(getBrowserSWPreviewInstancePath('')))
    throw new Error(`The file of a preview at ${path} belongs to another tab.`);
  const file = await getBrowserSWPreviewFile(path);
  if (!file) throw new Error(`There is no file of a preview at ${path}.`);
  return new Blob([file.bytes], { type: file.contentType });
}

/** Reads a stored file of this tab by its URL, also where no service worker can. Null for all other URLs. */
export function readStoredPreviewFile(url: string): Promise<Blob> | null {
  const root = getBrowserSWPreviewRootUrl();
  return url.startsWith(`${root}/`) ? readOwnFile(url.slice(root.length)) : null;
}
