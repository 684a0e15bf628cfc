import type { MapStringString } from '../../binding/collections';
import type { ResourcesContainer } from '../../model/resources/ResourcesContainer';
import { ResourceWorker } from './ResourceWorker';

/** A worker that replaces resource names with their new names. */
export class ResourcesRenamer extends ResourceWorker {
  private readonly newNames: ReadonlyMap<string, string>;

  /** Takes a copy of the new names, by the old ones. */
  constructor(resources: ResourcesContainer, newNames: MapStringString) {
    super(resources);
    this.newNames = new Map(newNames.items);
  }

  rename(_kind: string, name: string): string {
    return this.newNames.get(name) ?? name;
  }
}
