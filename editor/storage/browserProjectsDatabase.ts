/** The projects that the web variant keeps in the browser. */
import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';
import type { FileMetadata } from './FileMetadata';

export interface StoredProjectContent {
  json: string | Blob;
  /** The content of the resources that are "blob:" URLs, by the URL in `json`: those URLs end with the page. */
  files?: Record<string, Blob>;
}

export interface BrowserAutosaveRecord extends StoredProjectContent {
  id: string;
  createdAt: number;
  /** When the version was saved that these changes were made to. Missing in autosaves of earlier editors. */
  changedVersion?: number;
}

export interface BrowserProjectRecord extends StoredProjectContent {
  id: string;
  createdAt: number;
  name: string;
  gameId: string;
  updatedAt: number;
}

export const getFileMetadata = ({
  id,
  name,
  gameId,
  updatedAt,
}: Omit<BrowserProjectRecord, 'createdAt'>): FileMetadata => ({
  fileIdentifier: id,
  name,
  gameId,
  lastModifiedDate: updatedAt,
});

const database = new IndexedDatabase('game-engine-browser-projects', 1, {
  projects: { keyPath: 'id' },
  autosaves: { keyPath: 'id' },
});

export const isBrowserProjectsDatabaseAvailable = (): boolean => typeof indexedDB !== 'undefined';

export const getBrowserProjectIds = (): Promise<IDBValidKey[]> =>
  database.run('projects', 'readonly', (projects) => projects.getAllKeys());

export const getBrowserProject = (id: string): Promise<BrowserProjectRecord | undefined> =>
  database.run('projects', 'readonly', (projects) => projects.get(id));

/**
 * Only replaces the version that was saved at the given time. Where another tab has saved since, nothing is written, and its
 * version is returned.
 */
export async function putBrowserProject(
  record: Omit<BrowserProjectRecord, 'createdAt'>,
  replacedVersion: number | undefined,
): Promise<BrowserProjectRecord | undefined> {
  // Otherwise the browser may evict the database when space is short. A refusal changes nothing else.
  navigator.storage?.persist?.().catch(() => {});
  const isNewer = (former: BrowserProjectRecord | undefined) =>
    former !== undefined && former.updatedAt !== replacedVersion;
  const former = await database.run('projects', 'readwrite', (projects) => {
    const request: IDBRequest<BrowserProjectRecord | undefined> = projects.get(record.id);
    request.onsuccess = () => {
      const { result } = request;
      if (!isNewer(result)) projects.put({ ...record, createdAt: result?.createdAt ?? record.updatedAt });
    };
    return request;
  });
  return isNewer(former) ? former : undefined;
}

export async function deleteBrowserProject(id: string): Promise<void> {
  for (const store of ['autosaves', 'projects'] as const)
    await database.run(store, 'readwrite', (records) => records.delete(id));
}

export const getBrowserProjectAutosave = (id: string): Promise<BrowserAutosaveRecord | undefined> =>
  database.run('autosaves', 'readonly', (autosaves) => autosaves.get(id));

/** Returns when it was created. */
export async function putBrowserProjectAutosave(
  autosave: Omit<BrowserAutosaveRecord, 'createdAt'>,
): Promise<number> {
  const createdAt = Date.now();
  await database.run('autosaves', 'readwrite', (autosaves) => autosaves.put({ ...autosave, createdAt }));
  return createdAt;
}

export const deleteBrowserProjectAutosave = (id: string): Promise<void> =>
  database.run('autosaves', 'readwrite', (autosaves) => autosaves.delete(id));
