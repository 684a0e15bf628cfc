import { BoundObject } from '../../binding/BoundObject';
import type { ResourcesContainer } from '../../model/resources/ResourcesContainer';

/** Something that is told of the resources that things name. */
export abstract class ResourceWorker extends BoundObject {
  constructor(protected readonly resources: ResourcesContainer) {
    super();
  }
  /** The name that stands there from then on. */
  abstract rename(kind: string, name: string): string;
}
