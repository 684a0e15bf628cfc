import { BoundObject } from '../binding/BoundObject';

interface Known {
  readonly sources: readonly unknown[];
  readonly result: unknown;
}

/**
 * What exports have made of a project, for the next one. Every result has its sources, and is made again when one of them is
 * another. Lists of events and instances are too long to be compared: whoever may have changed one has to say so.
 */
export class ExportCache extends BoundObject {
  private versions = new WeakMap<object, { readonly revision: unknown }>();
  private readonly results = new WeakMap<object, Map<string, Known>>();

  /** For a list of events or instances that may have changed, also inside of its items. */
  forgetList(list: object): void {
    this.versions.delete(list);
  }
  forgetAllLists(): void {
    this.versions = new WeakMap();
  }
  /** Stands for the content of a list. Another content never has the same one. */
  versionOf(list: object): object {
    // Instances know by themselves when some were added or removed.
    const revision = 'listRevision' in list && list.listRevision;
    const known = this.versions.get(list);
    if (known && known.revision === revision) return known;
    const version = { revision };
    this.versions.set(list, version);
    return version;
  }

  /** What was made of the owner, if it still holds. */
  find<Result>(owner: object, kind: string, sources: readonly unknown[]): Result | undefined {
    const known = this.results.get(owner)?.get(kind);
    const isSame =
      known?.sources.length === sources.length &&
      known.sources.every((source, index) => source === sources[index]);
    return isSame ? (known.result as Result) : undefined;
  }
  /** In place of what was made of the owner before. */
  keep<Result>(owner: object, kind: string, sources: readonly unknown[], result: Result): Result {
    const ofOwner = this.results.get(owner) ?? new Map<string, Known>();
    ofOwner.set(kind, { sources, result });
    this.results.set(owner, ofOwner);
    return result;
  }
  /** Results are never undefined. */
  reuse<Result extends object | string>(
    owner: object,
    kind: string,
    sources: readonly unknown[],
    make: () => Result,
  ): Result {
    return this.find<Result>(owner, kind, sources) ?? this.keep(owner, kind, sources, make());
  }
}
