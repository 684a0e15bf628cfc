/**
 * Previews of the web variant need no server: the page puts their files into IndexedDB, and the service worker answers
 * requests from it.
 */

/** The URL path under which the files of all previews are served. */
export const previewsFolder = '/browser_sw_preview';

/** Page and worker agree on these. */
export const DB_NAME = 'varnoth-browser-sw-preview';
export const DB_VERSION = 2;
/** By the path below `previewsFolder`: "/1/preview/index.html". */
export const STORE_NAME = 'files';
/** By the number at the start of the paths: the last heartbeat of the tab that owns it. */
export const INSTANCES_STORE_NAME = 'instances';

export interface BrowserSWPreviewFileRecord {
  bytes: ArrayBuffer;
  contentType: string;
}

const openDatabase = (): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open(DB_NAME, DB_VERSION);
    request.onupgradeneeded = () => {
      const { result: database } = request;
      for (const store of [STORE_NAME, INSTANCES_STORE_NAME])
        if (!database.objectStoreNames.contains(store)) database.createObjectStore(store);
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
    request.onblocked = () => reject(new Error('Another tab keeps the storage of previews in an old form.'));
  });

async function getBrowserSWPreviewFile(path: string): Promise<BrowserSWPreviewFileRecord | null> {
  const database = await openDatabase();
  try {
    return await new Promise((resolve, reject) => {
      const transaction = database.transaction(STORE_NAME, 'readonly');
      const request = transaction.objectStore(STORE_NAME).get(path);
      request.onsuccess = () => resolve(request.result ?? null);
      transaction.onerror = transaction.onabort = () => reject(transaction.error ?? request.error);
    });
  } finally {
    // An open connection would block database upgrades.
    database.close();
  }
}

const answerWithText = (status: number, text: string): Response =>
  new Response(text, { status, headers: { 'Content-Type': 'text/plain' } });

export async function answerPreviewRequest({ pathname }: URL): Promise<Response> {
  const path = pathname.slice(previewsFolder.length);
  try {
    const file = await getBrowserSWPreviewFile(path);
    if (!file) {
      console.warn(`[ServiceWorker] There is no file of a preview at ${path}.`);
      return answerWithText(404, 'File not found in browser SW preview storage');
    }
    return new Response(file.bytes, {
      headers: {
        'Content-Type': file.contentType || 'application/octet-stream',
        // The next preview has other files under the same URLs.
        'Cache-Control': 'no-store, no-cache, must-revalidate',
        Pragma: 'no-cache',
        Expires: '0',
        'Access-Control-Allow-Origin': '*',
      },
    });
  } catch (error) {
    console.error(`[ServiceWorker] The file of a preview at ${path} can't be read:`, error);
    const message = error instanceof Error ? error.message : String(error);
    return answerWithText(500, `Error loading file from browser SW preview storage: ${message}`);
  }
}
