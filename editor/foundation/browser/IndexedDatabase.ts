/** An IndexedDB database with promises. It connects on first use, and again after the connection was lost. */
export class IndexedDatabase<StoreName extends string> {
  private connection: Promise<IDBDatabase> | null = null;

  constructor(
    private readonly name: string,
    private readonly version: number,
    private readonly stores: Record<StoreName, IDBObjectStoreParameters>,
  ) {}

  /** Runs one transaction. Resolves with the result of the returned request, once all is committed. */
  async run<Result>(
    storeName: StoreName,
    mode: IDBTransactionMode,
    makeRequest: (store: IDBObjectStore) => IDBRequest<Result>,
  ): Promise<Result> {
    this.connection ??= this.connect().catch((error) => {
      this.connection = null;
      throw error;
    });
    const transaction = (await this.connection).transaction(storeName, mode);
    const request = makeRequest(transaction.objectStore(storeName));
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error ?? new Error('Transaction aborted.'));
    });
  }

  private connect(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      const request = indexedDB.open(this.name, this.version);
      request.onupgradeneeded = ({ target }) => {
        const database = (target as IDBOpenDBRequest).result;
        for (const [name, parameters] of Object.entries<IDBObjectStoreParameters>(this.stores))
          if (!database.objectStoreNames.contains(name)) database.createObjectStore(name, parameters);
      };
      request.onsuccess = () => {
        const database = request.result;
        // An open connection would block the upgrade by another tab.
        database.onversionchange = database.onclose = () => {
          database.close();
          this.connection = null;
        };
        resolve(database);
      };
      request.onerror = () => reject(request.error);
      request.onblocked = () =>
        reject(new Error('Database upgrade blocked. Please close other tabs using this application.'));
    });
  }
}
