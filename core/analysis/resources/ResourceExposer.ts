import type { Project } from '../../model/project/Project';
import type { ResourceWorker } from './ResourceWorker';
import { renameResourcesInProject } from './renameResources';

export class ResourceExposer {
  /** Tells a worker of every resource that anything in the project names. */
  static exposeWholeProjectResources(project: Project, worker: ResourceWorker): void {
    renameResourcesInProject(project, (kind, name) => worker.rename(kind, name));
  }
}
