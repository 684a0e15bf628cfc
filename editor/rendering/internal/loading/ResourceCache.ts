import type { Project, Resource } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';

/** How the files of one kind of resource become something to draw with. */
export interface FileReader<Value> {
  kind: string;
  /** Rejects with a message that completes "… can't be loaded: ". */
  read(url: string, resource: Resource): Promise<Value>;
  free?(value: Value): void;
}

export interface Entry<Value> {
  readonly url: string;
  /** Settles with the entry, and never rejects. */
  readonly settled: Promise<Entry<Value>>;
  /** While a file is loaded again, this is still the former value: nothing flickers. */
  value?: Value;
  error?: Error;
  /** What the value depends on in the resource. */
  readonly file: string;
  readonly metadata: string;
  readonly isSmooth: boolean;
}

/** The loaded files of one kind in one project, by resource name. It notices by itself when a resource was edited. */
export class ResourceCache<Value> {
  private readonly entries = new Map<string, Entry<Value>>();
  /** The resources that were asked for since `forgetUses`. */
  private readonly used = new Set<string>();

  constructor(
    private readonly project: Project,
    private readonly reader: FileReader<Value>,
    private readonly onSettled: () => void,
  ) {}

  /** Starts loading when needed. Returns null when the project has no such resource of this kind. */
  get(name: string): Entry<Value> | null {
    const resource = this.findResource(name);
    if (!resource) return null;
    this.used.add(name);
    const entry = this.entries.get(name);
    return entry && isMadeFrom(entry, resource) ? entry : this.load(resource);
  }

  /** The same, but nothing is loaded. */
  peek(name: string): Entry<Value> | null {
    const entry = this.entries.get(name);
    const resource = entry && this.findResource(name);
    return resource && isMadeFrom(entry, resource) ? entry : null;
  }

  /** Loads a file again that was loaded before, if it failed or may have changed. Resolves with whether it did. */
  async reload(name: string, isForced: boolean): Promise<boolean> {
    const entry = this.entries.get(name);
    if (!entry) return false;
    const resource = this.findResource(name);
    if (!resource) {
      this.freeDeleted();
      this.onSettled();
      return true;
    }
    const isKept =
      !isForced && !entry.error && isMadeFrom(entry, resource) && entry.url === this.getUrl(resource);
    await (isKept ? entry : this.load(resource)).settled;
    return !isKept;
  }

  forgetUses(): void {
    this.used.clear();
  }
  /** Returns whether there were any. */
  freeUnused(): boolean {
    const unused = [...this.entries].filter(
      ([name, { value }]) => value !== undefined && !this.used.has(name),
    );
    for (const [name, entry] of unused) {
      this.entries.delete(name);
      this.free(entry);
    }
    return unused.length > 0;
  }

  /** Frees what was loaded for resources that were deleted or renamed. */
  freeDeleted(): void {
    for (const [name, entry] of this.entries) {
      if (this.findResource(name)) continue;
      this.free(entry);
      this.entries.delete(name);
    }
  }

  /** The resources that a server couldn't be asked for, or didn't have. */
  getNamesOfFailedDownloads(): string[] {
    return [...this.entries].flatMap(([name, { error, file }]) => (error && isURL(file) ? name : []));
  }

  clear(): void {
    for (const entry of this.entries.values()) this.free(entry);
    this.entries.clear();
  }

  private findResource(name: string): Resource | null {
    const resource = this.project.getResourcesManager().findResource(name);
    return resource?.kind === this.reader.kind ? resource : null;
  }

  private getUrl({ file }: Resource): string {
    return ResourcesLoader.getFullUrl(this.project, file, { isResourceForCanvas: true });
  }

  private load(resource: Resource): Entry<Value> {
    const { name, file, metadata } = resource;
    const url = this.getUrl(resource);
    const settle = (result: Pick<Entry<Value>, 'value' | 'error'>) => {
      const next = this.entries.get(name);
      if (next !== entry) {
        // Overtaken by a newer load, or by the end of the project. Whoever waits gets what came of that.
        this.free(result);
        return (
          next?.settled ?? Object.assign(entry, { value: undefined, error: new Error('it was unloaded') })
        );
      }
      this.free(entry);
      Object.assign(entry, result);
      if (result.error) console.error(`Unable to load file ${file} for resource ${name}:`, result.error);
      this.onSettled();
      return entry;
    };
    const entry: Entry<Value> = {
      url,
      file,
      metadata,
      isSmooth: resource.isSmooth(),
      value: this.entries.get(name)?.value,
      settled: this.reader.read(url, resource).then(
        (value) => settle({ value }),
        (error) =>
          settle({ value: undefined, error: error instanceof Error ? error : new Error(String(error)) }),
      ),
    };
    this.entries.set(name, entry);
    return entry;
  }

  private free({ value }: { value?: Value }): void {
    if (value !== undefined) this.reader.free?.(value);
  }
}

const isMadeFrom = (entry: Entry<unknown>, resource: Resource): boolean =>
  entry.file === resource.file &&
  entry.metadata === resource.metadata &&
  entry.isSmooth === resource.isSmooth();
