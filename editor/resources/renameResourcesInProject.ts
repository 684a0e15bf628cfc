import type { Project } from '@core/library';
import { objectToMapStringString } from '@editor/project/objectToMapStringString';

/** Updates all references to renamed resources. The resources themselves aren't renamed. */
export function renameResourcesInProject(project: Project, newNames: Record<string, string>): void {
  const map = objectToMapStringString(newNames);
  const renamer = new vn.ResourcesRenamer(project.getResourcesManager(), map);
  map.delete();
  vn.ResourceExposer.exposeWholeProjectResources(project, renamer);
  renamer.delete();
}
