import type { Project } from '@core/library';
import { objectToMapStringString } from '@editor/project/objectToMapStringString';

/** Gives everything that names a resource its new name. The resources themselves keep theirs. */
export function renameResourcesInProject(project: Project, newNames: Record<string, string>): void {
  const map = objectToMapStringString(newNames);
  const renamer = new vn.ResourcesRenamer(project.getResourcesManager(), map);
  map.delete();
  vn.ResourceExposer.exposeWholeProjectResources(project, renamer);
  renamer.delete();
}
