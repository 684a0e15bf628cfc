import { BoundObject } from '../binding/BoundObject';
import { itemAt } from '../binding/namedList';
import type { ResourcesContainer } from '../model/resources/ResourcesContainer';

/** The resources in scope. */
export class ResourcesContainersList extends BoundObject {
  constructor(readonly containers: readonly ResourcesContainer[] = []) {
    super();
  }

  getResourcesContainersCount(): number {
    return this.containers.length;
  }
  getResourcesContainer(index: number): ResourcesContainer {
    return itemAt(this.containers, index, 'resources container');
  }
}
