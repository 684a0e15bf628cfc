/** The page's side of the preview storage. Each tab owns a numbered instance in it, so tabs never share files. */
import {
  type BrowserSWPreviewFileRecord,
  INSTANCES_STORE_NAME,
  previewDatabase,
  STORE_NAME,
  setBrowserSWPreviewInstance,
} from '@editor/preview/storedPreviewFiles';
import { extname } from 'pathe';

const logPrefix = '[BrowserSWIndexedDB]';
/** In milliseconds. */
const heartbeatInterval = 60_000;
const instanceLifetime = 6 * 60 * 60_000;

/** The exporter only writes pages and scripts: other files stay at their URLs. */
const previewContentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
};

export async function putBrowserSWPreviewFile(path: string, text: string): Promise<void> {
  const record: BrowserSWPreviewFileRecord = {
    bytes: new TextEncoder().encode(text).buffer,
    contentType: previewContentTypes[extname(path).toLowerCase()] ?? 'application/octet-stream',
  };
  await previewDatabase.run(STORE_NAME, 'readwrite', (files) => files.put(record, path));
}

const deleteBrowserSWPreviewFilesWithPrefix = (prefix: string): Promise<undefined> =>
  previewDatabase.run(STORE_NAME, 'readwrite', (files) =>
    files.delete(IDBKeyRange.bound(prefix, `${prefix}\uffff`)),
  );

/** A tab holds the lock of its instance until it is closed, also while the browser suspends it: that ends the heartbeat. */
const lockPrefix = 'vn-preview-instance-';

/** Only secure pages have locks. */
async function findHeldInstances(): Promise<ReadonlySet<string>> {
  const { held = [] } = (await navigator.locks?.query()) ?? {};
  return new Set(held.map(({ name = '' }) => name.slice(lockPrefix.length)));
}

/** The lowest number that no living tab has, and the instances whose tabs are gone. */
export function chooseInstance(
  records: [key: string, record: { lastUsed?: unknown } | null][],
  now: number,
  held: ReadonlySet<string> = new Set(),
): { instance: string; expired: string[] } {
  const inUse = new Set<string>();
  const expired: string[] = [];
  for (const [key, record] of records) {
    const lastUsed = typeof record?.lastUsed === 'number' ? record.lastUsed : 0;
    if (now - lastUsed > instanceLifetime && !held.has(key)) expired.push(key);
    else inUse.add(key);
  }
  let number = 1;
  while (inUse.has(String(number))) number++;
  return { instance: String(number), expired };
}

async function acquireBrowserSWPreviewInstance(): Promise<string> {
  const held = await findHeldInstances();
  let choice!: ReturnType<typeof chooseInstance>;
  // In one transaction, so that tabs that start together get different numbers.
  await previewDatabase.run(INSTANCES_STORE_NAME, 'readwrite', (instances) => {
    const keys = instances.getAllKeys();
    const records = instances.getAll();
    records.onsuccess = () => {
      const now = Date.now();
      choice = chooseInstance(
        keys.result.map((key, index) => [String(key), records.result[index]]),
        now,
        held,
      );
      // Expired ones are reserved too, so that no other tab takes one while its files are deleted.
      for (const key of [choice.instance, ...choice.expired]) instances.put({ lastUsed: now }, key);
    };
    return records;
  });
  void navigator.locks?.request(lockPrefix + choice.instance, () => new Promise(() => {}));
  for (const key of choice.expired) {
    console.info(`${logPrefix} Cleaning up expired instance #${key} files...`);
    try {
      await deleteBrowserSWPreviewFilesWithPrefix(`/${key}/`);
      if (key !== choice.instance)
        await previewDatabase.run(INSTANCES_STORE_NAME, 'readwrite', (instances) => instances.delete(key));
    } catch (error) {
      console.error(`${logPrefix} Failed to clean up expired instance, keeping instance record:`, error);
    }
  }
  return choice.instance;
}

function startBrowserSWPreviewInstanceHeartbeat(instance: string): void {
  setInterval(() => {
    previewDatabase
      .run(INSTANCES_STORE_NAME, 'readwrite', (instances) =>
        instances.put({ lastUsed: Date.now() }, instance),
      )
      .catch((error) => console.error(`${logPrefix} Failed to update instance heartbeat:`, error));
  }, heartbeatInterval);
}

let session: Promise<void> | null = null;

/** Acquires this tab's instance, once. Never rejects: previews then fail with a message. */
export function ensureBrowserSWPreviewSession(): Promise<void> {
  session ??= acquireBrowserSWPreviewInstance().then(
    (instance) => {
      console.info(`This session is now using the Browser SW preview instance #${instance}.`);
      setBrowserSWPreviewInstance(instance);
      startBrowserSWPreviewInstanceHeartbeat(instance);
    },
    (error) => console.error(`${logPrefix} Failed to initialise Browser SW preview session:`, error),
  );
  return session;
}
