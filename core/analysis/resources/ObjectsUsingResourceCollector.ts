/*
 * Gathers the objects that refer to one given resource, by using the renaming walk as a search.
 * Each visit adds to the same set, and the getters read it once all objects have been visited.
 */
import { BoundObject } from '../../binding/BoundObject';
import { VectorString } from '../../binding/collections';
import type { vnObject } from '../../model/objects/vnObject';
import type { ResourcesContainer } from '../../model/resources/ResourcesContainer';
import { renameResourcesInObject } from './renameResources';

/** Finds out which objects use a resource. */
export class ObjectsUsingResourceCollector extends BoundObject {
  private readonly objects = new Set<vnObject>();

  constructor(
    _resources: ResourcesContainer,
    private readonly resourceName: string,
  ) {
    super();
  }

  visitObject(object: vnObject): void {
    // The callback returns each name as it came, so the object stays unchanged. No resources are
    // passed, so normal maps and sound variants don't count.
    renameResourcesInObject(object, (_kind, name) => {
      if (name === this.resourceName) this.objects.add(object);
      return name;
    });
  }

  getObjectNames(): VectorString {
    return new VectorString([...new Set([...this.objects].map(({ name }) => name))]);
  }
  /** Objects of several scenes can have the same name. */
  getObjectsCount(): number {
    return this.objects.size;
  }
}
