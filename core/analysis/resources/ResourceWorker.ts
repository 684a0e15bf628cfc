import { BoundObject } from '../../binding/BoundObject';
import type { ResourcesContainer } from '../../model/resources/ResourcesContainer';

/** A visitor of resource references. */
export abstract class ResourceWorker extends BoundObject {
  constructor(protected readonly resources: ResourcesContainer) {
    super();
  }
  /** Returns the name to use instead. */
  abstract rename(kind: string, name: string): string;
}
