import type { Effect } from '../../model/effects/Effect';
import type { vnObject } from '../../model/objects/vnObject';
import type { Project } from '../../project/Project';
import type { ResourceWorker } from './ResourceWorker';
import {
  renameResourcesInEffect,
  renameResourcesInObject,
  renameResourcesInProject,
  renameResourcesOutsideObjects,
} from './renameResources';

export class ResourceExposer {
  /** Passes every resource reference in the project to a worker. */
  static exposeWholeProjectResources(project: Project, worker: ResourceWorker): void {
    renameResourcesInProject(project, (kind, name) => worker.rename(kind, name));
  }

  /** The same for all that the game has besides its objects, such as events and layers. */
  static exposeResourcesOutsideObjects(project: Project, worker: Pick<ResourceWorker, 'rename'>): void {
    renameResourcesOutsideObjects(project, (kind, name) => name && worker.rename(kind, name));
  }

  /** Exposes the resources of an object alone. */
  static exposeObjectResources(object: vnObject, worker: Pick<ResourceWorker, 'rename'>): void {
    renameResourcesInObject(object, (kind, name) => name && worker.rename(kind, name));
  }
  static exposeEffectResources(effect: Effect, worker: ResourceWorker): void {
    renameResourcesInEffect(effect, (kind, name) => name && worker.rename(kind, name));
  }
}
