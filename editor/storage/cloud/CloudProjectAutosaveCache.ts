import type { PageFiles } from '@editor/project/pageFiles';
import { IndexedDatabase } from '@foundation/browser/IndexedDatabase';

const databaseName = 'varnoth-cloud-project-autosave';
const storeName = 'cloud-project-autosaves';

export interface CloudAutosave {
  /** The project's name. */
  name: string;
  /** The project's JSON. */
  project: Blob;
  files: PageFiles;
  /** In milliseconds. */
  createdAt: number;
  /** The version that was opened or saved before these changes. Missing for a project that was never saved. */
  version?: string;
  /** Versions that may have been made of these changes: see `unansweredCommits`. */
  commits?: string[];
}

export interface CloudAutosaveKey {
  userId: string;
  cloudProjectId: string;
}

const toKey = ({ userId, cloudProjectId }: CloudAutosaveKey): string => `${userId}/${cloudProjectId}`;

/** The keys of all projects of a user: "0" comes right after "/". */
const allOf = (userId: string): IDBKeyRange => IDBKeyRange.bound(`${userId}/`, `${userId}0`, false, true);

/** Changes that aren't in the cloud yet, on this computer: the latest of each user and project. */
class CloudProjectAutosaveCache {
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

  /** The names of the user's projects of which something is only here, apart from the changes of this one. */
  async getOtherProjectNames(key: CloudAutosaveKey): Promise<string[]> {
    if (!(await this.exists())) return [];
    const autosaves: (CloudAutosave & { userProjectKey: string })[] = await this.database.run(
      storeName,
      'readonly',
      (store) => store.getAll(allOf(key.userId)),
    );
    const others = autosaves.filter(({ userProjectKey }) => userProjectKey !== toKey(key));
    return [...new Set(others.map(({ name }) => name))];
  }

  /** Removes those of one user. */
  async burst(userId: string): Promise<void> {
    if (await this.exists())
      await this.database.run(storeName, 'readwrite', (autosaves) => autosaves.delete(allOf(userId)));
  }

  private async exists(): Promise<boolean> {
    return (await indexedDB.databases()).some(({ name }) => name === databaseName);
  }
}

export const cloudAutosaves = new CloudProjectAutosaveCache();
