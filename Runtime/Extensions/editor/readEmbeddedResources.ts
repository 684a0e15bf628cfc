import type { Project } from '@core/library';

/** For a resource whose file refers to others: the names of their resources, by the paths that the file has. */
export function readEmbeddedResources(project: Project, name: string): Readonly<Record<string, string>> {
  const { metadata } = project.getResourcesManager().findResource(name) ?? {};
  try {
    return JSON.parse(metadata || '{}').embeddedResourcesMapping ?? {};
  } catch (error) {
    console.warn(`Malformed metadata in the resource "${name}":`, error);
    return {};
  }
}
