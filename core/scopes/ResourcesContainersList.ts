/*
 * Holds the containers that resources are looked up in, with the project's own first in the lists
 * that scopes build.
 */
import { BoundObject } from '../binding/BoundObject';
import type { ResourcesContainer } from '../model/resources/ResourcesContainer';

/** The resources in scope. */
export class ResourcesContainersList extends BoundObject {
  constructor(readonly containers: readonly ResourcesContainer[] = []) {
    super();
  }
}
