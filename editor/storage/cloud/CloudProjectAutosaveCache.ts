import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';

const databaseName = 'varnoth-cloud-project-autosave';
const storeName = 'cloud-project-autosaves';

export interface CloudAutosave {
  /** The project's JSON. */
  project: Blob;
  /** In milliseconds. */
  createdAt: number;
  /** The version that was opened or saved before these changes. Missing for a project that was never saved. */
  version?: string;
}

export interface CloudAutosaveKey {
  userId: string;
  cloudProjectId: string;
}

const toKey = ({ userId, cloudProjectId }: CloudAutosaveKey): string => `${userId}/${cloudProjectId}`;

/** Changes that aren't in the cloud yet, on this computer: the latest of each user and project. */
export class CloudProjectAutosaveCache {
  private readonly database = new IndexedDatabase(databaseName, 1, {
    [storeName]: { keyPath: 'userProjectKey' },
  });

  get(key: CloudAutosaveKey): Promise<CloudAutosave | undefined> {
    return this.database.run(storeName, 'readonly', (autosaves) => autosaves.get(toKey(key)));
  }

  async put(key: CloudAutosaveKey, autosave: Omit<CloudAutosave, 'createdAt'>): Promise<void> {
    await this.database.run(storeName, 'readwrite', (autosaves) =>
      autosaves.put({ ...autosave, userProjectKey: toKey(key), createdAt: Date.now() }),
    );
  }

  async remove(key: CloudAutosaveKey): Promise<void> {
    await this.database.run(storeName, 'readwrite', (autosaves) => autosaves.delete(toKey(key)));
  }

  /** Removes those of all users. */
  async burst(): Promise<void> {
    const databases = await indexedDB.databases();
    if (databases.some(({ name }) => name === databaseName))
      await this.database.run(storeName, 'readwrite', (autosaves) => autosaves.clear());
  }
}

export const cloudAutosaves = new CloudProjectAutosaveCache();
