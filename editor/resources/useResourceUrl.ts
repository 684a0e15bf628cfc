import type { Project } from '@core/library';
import { ResourcesLoader } from './ResourcesLoader';
import { useResourcesRevision } from './useResourcesRevision';

/** The URL of a resource, which changes with its file. Null when the project has no such resource. */
export function useResourceUrl(project: Project, resourceName: string): string | null {
  useResourcesRevision();
  const exists = project.getResourcesManager().hasResource(resourceName);
  return exists ? ResourcesLoader.getResourceFullUrl(project, resourceName) : null;
}
