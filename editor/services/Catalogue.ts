import { Store, useStoreValue } from '@foundation/Store';
import { hasService, type ServiceName } from '@foundation/services/serviceUrls';
import { useEffect } from 'react';

interface CatalogueState<Content> {
  /** Null until it has loaded. */
  content: Content | null;
  /** Why the last load failed. What was there before stays. */
  error: unknown;
}

/** What a service lists for everybody. It is loaded when the first screen needs it, and then kept. */
export class Catalogue<Content> {
  readonly store = new Store<CatalogueState<Content>>({ content: null, error: null });
  #latestLoad: Promise<void> | null = null;

  constructor(
    /** For the console, as in "bundles". */
    readonly name: string,
    private readonly service: ServiceName,
    private readonly fetchContent: () => Promise<Content>,
  ) {}

  isAvailable = (): boolean => hasService(this.service);

  /** Never rejects. A catalogue that is there, or on its way, isn't loaded again. */
  load = async (): Promise<void> => {
    if (!this.store.getState().content) await (this.#latestLoad ?? this.reload());
  };

  /** Never rejects. Of several loads at once, the latest counts. */
  reload = async (): Promise<void> => {
    if (!this.isAvailable()) return;
    const load: Promise<void> = this.#fetch(() => this.#latestLoad === load);
    this.#latestLoad = load;
    if (this.store.getState().error) this.store.update({ error: null });
    await load;
  };

  async #fetch(isLatest: () => boolean): Promise<void> {
    try {
      const content = await this.fetchContent();
      if (isLatest()) this.store.update({ content, error: null });
    } catch (error) {
      if (!isLatest()) return;
      console.error(`Unable to load the ${this.name} of the store:`, error);
      this.store.update({ error });
    }
    if (isLatest()) this.#latestLoad = null;
  }
}

/** Loads the catalogue once a component shows it. Null until it is there. */
export function useCatalogue<Content>(catalogue: Catalogue<Content>, isShown = true): Content | null {
  useEffect(() => {
    if (isShown) void catalogue.load();
  }, [catalogue, isShown]);
  return useStoreValue(catalogue.store, ({ content }) => content);
}

/** For lists of results: whether more will come, or why not. */
export function useCatalogueStatus<Content>(catalogue: Catalogue<Content>): {
  isLoading: boolean;
  error: unknown;
  onRetry(): void;
} {
  const { content, error } = useStoreValue(catalogue.store, (state) => state);
  return {
    isLoading: !content && !error && catalogue.isAvailable(),
    error,
    onRetry: () => void catalogue.reload(),
  };
}
