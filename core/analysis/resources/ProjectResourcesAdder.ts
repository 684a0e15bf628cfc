import { VectorString } from '../../binding/collections';
import type { Project } from '../../project/Project';
import { findResourcesToKeep } from './findResourcesInUse';

/** Tidies up the resources of a project. */
export class ProjectResourcesAdder {
  /** The resources of a kind that nothing in the project uses. */
  static getAllUseless(project: Project, kind: string): VectorString {
    const used = findResourcesToKeep(project);
    const useless = project.resources.resources.filter(
      (resource) => resource.kind === kind && !used.has(resource.name),
    );
    return new VectorString(useless.map(({ name }) => name));
  }
  static removeAllUseless(project: Project, kind: string): void {
    project.resources.removeResources(ProjectResourcesAdder.getAllUseless(project, kind).items);
  }
}
