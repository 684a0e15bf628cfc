import type { Project } from '../../project/Project';
import type { ResourceWorker } from './ResourceWorker';
import { renameResourcesInProject } from './renameResources';

export class ResourceExposer {
  /** Passes every resource reference in the project to a worker. */
  static exposeWholeProjectResources(project: Project, worker: ResourceWorker): void {
    renameResourcesInProject(project, (kind, name) => worker.rename(kind, name));
  }
}
