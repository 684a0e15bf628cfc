/** Every change to the resources of a project. */
import type { Project, Resource } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { applyResourceDefaults } from './resourceKinds';
import { getEmbeddedResourcesMapping, updateResourceJsonMetadata } from './resourceMetadata';

/**
 * Adds a copy of each resource, frees them, and returns their names in the project. A file that is there already under
 * the same name isn't added twice. A name that stands for another file or kind gets a number.
 */
export function addResourcesToProject(project: Project, newResources: Resource[]): string[] {
  const resources = project.getResourcesManager();
  return newResources.map((resource) => {
    const isSame = (other: Resource) =>
      other.getKind() === resource.getKind() && other.getFile() === resource.getFile();
    const name = generateUniqueName(
      resource.getName(),
      (candidate) => resources.hasResource(candidate) && !isSame(resources.getResource(candidate)),
    );
    resource.setName(name);
    applyResourceDefaults(project, resource);
    const embeddedResourcesMapping = getEmbeddedResourcesMapping(resource);
    // The file may refer to other files than when it was first added.
    if (!resources.addResource(resource) && embeddedResourcesMapping)
      updateResourceJsonMetadata(resources.getResource(name), { embeddedResourcesMapping });
    resource.delete();
    return name;
  });
}
